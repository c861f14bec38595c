import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { button, shows, showsPart, tap } from '~/testing/locators'
import { docOf, given, sound, video } from '../../../model/docs_testing'
import { addAudioSource, splitAudioClip } from '../../../model/edits/audio_edits'
import { openSheet, press, reads } from '../sheets_testing'
import { showAudioEffectSheet, showAudioFadeSheet, showAudioSheet } from '../tool_sheets'

const spoken = given(addAudioSource(docOf(video('a')), sound('speech', 4, 'voice'), 'v', 0))
const doc = given(splitAudioClip(given(addAudioSource(spoken, sound('song', 6), 'm1', 0)), 'm1', 'm2', 3))

test('role, volume and deletion apply to the whole sound file', async () => {
  const { editor, closed } = await openSheet(doc, (nav, editor) => showAudioSheet(nav, editor, 'm2'))
  await tap('گفتار')
  await reads('بلندی صدا', '۱۰۰٪')
  await press('بلندی صدا', '{PageUp}')
  await tap('موسیقی')
  await reads('بلندی صدا', '۱۲۰٪')
  await showsPart('موسیقی «song» بلندتر از وویس است')
  await tap('حذف این فایل و همهٔ قطعه‌هایش')
  await closed
  await shows('صدا حذف شد؛ با «برگرداندن» برمی‌گردد.')
  expect(editor.doc.project.audioClips.map(({ id }) => id)).toEqual(['v'])
})

test('fades and the effect apply to only one piece of a sound file', async () => {
  const { editor, show } = await openSheet(doc, (nav, editor) => showAudioFadeSheet(nav, editor, 'm2'))
  await press('کم شدن در پایان', '{PageUp}')
  await press('بلند شدن در شروع', '{End}')
  await show((nav, editor) => showAudioEffectSheet(nav, editor, 'm2'))
  await tap('ربات')
  await expect.element(page.getByRole('listitem').filter({ hasText: 'ربات' })).toHaveAttribute('aria-current', 'true')
  expect(button('ربات').query()).toBeNull()
  expect(editor.doc.project.audioClips.slice(1)).toMatchObject([
    { fadeIn: 0, fadeOut: 0, effect: '' },
    { fadeIn: expect.closeTo(2.7), fadeOut: expect.closeTo(0.3), effect: 'robot' },
  ])
})
