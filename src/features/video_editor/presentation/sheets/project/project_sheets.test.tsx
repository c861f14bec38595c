import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { button, shows, showsPart, tap } from '~/testing/locators'
import { docOf, fullEngine, video } from '../../../model/docs_testing'
import { emptyDoc, withSize } from '../../../model/editor_doc'
import { isChosen, openSheet } from '../sheets_testing'
import { showFormatSheet, showTemplateSheet } from '../tool_sheets'

test('each output format shows its size and how much it cuts away', async () => {
  const { editor } = await openSheet(
    withSize(docOf(video('a')), 'a.mp4', { width: 1920, height: 1080 }),
    showFormatSheet,
  )
  await shows('۷۲۰ × ۱۲۸۰')
  await showsPart('حدود ۶۸٪ از آن بریده می‌شود')
  await tap('۱۶:۹، افقی')
  await shows('۱۲۸۰ × ۷۲۰')
  await showsPart('شکل ویدیوی شما همین است')
  await tap('اصلی، بدون برش')
  await showsPart('ویدیو با همان شکل کلیپ اول')
  editor.undo()
  await isChosen('۱۶:۹، افقی')
})

test('only the templates of which the engine can apply a part are offered', async () => {
  const { closed } = await openSheet(emptyDoc, nav =>
    showTemplateSheet(nav, { ...fullEngine, features: new Set(['text']) }),
  )
  expect(page.getByText('اعمال می‌شود: تیتر', { exact: true }).elements()).toHaveLength(3)
  await button(/^لوکس/).click()
  expect(await closed).toMatchObject({ id: 'luxury' })
})
