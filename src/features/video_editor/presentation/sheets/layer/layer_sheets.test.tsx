import { describe, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { fingersOn } from '~/testing/fingers'
import { button, shows, tap } from '~/testing/locators'
import { poseAt } from '~/zolvane_video_engine/project/keyframes'
import { portraitsOf } from '../../../../../../server/seeds/portraits'
import { docOf, given, video } from '../../../model/docs_testing'
import { emptyDoc, withSize } from '../../../model/editor_doc'
import { addOverlay, placedOverlay } from '../../../model/edits/overlay_edits'
import { addVideoOverlay, setOverlayPlace } from '../../../model/edits/video_overlay_edits'
import { layerClipById, overlayById } from '../../../model/lookups'
import { isChosen, openSheet, press, reads, thumbOf } from '../sheets_testing'
import { showOverlaySheet, showPipPlaceSheet, showPortraitPicker } from '../tool_sheets'

test("an image whose end is set to the video's end shows until the end, however long the video gets", async () => {
  const doc = given(addOverlay(docOf(video('a')), { ...placedOverlay('logo', 'o', 'logo.png'), end: 4 }))
  const { editor } = await openSheet(doc, (nav, editor) => showOverlaySheet(nav, editor, 'o'))
  await tap('دایره')
  await press('اندازه', '{End}')
  await press('پررنگی', '{Home}')
  await shows('از ۰:۰۰٫۰ تا ۰:۰۴٫۰')
  await press('پایان زمان نمایش', '{End}')
  await shows('از ۰:۰۰٫۰ تا پایان ویدیو')
  expect(overlayById(editor.doc, 'o')).toMatchObject({ shape: 'circle', width: 0.6, opacity: 0.1, end: null })
})

describe('the place of an inset', () => {
  const withInset = addVideoOverlay(docOf(video('a')), video('b'), 0).doc
  async function openPlace(doc = withInset) {
    const { editor } = await openSheet(doc, (nav, editor) => showPipPlaceSheet(nav, editor, 'b'))
    return () => poseAt(given(layerClipById(editor.doc, 'b')).tracks, 0)
  }

  test('keeps its margin in a corner, whatever its shape and size', async () => {
    const pose = await openPlace(withSize(withInset, 'b.mp4', { width: 1080, height: 960 }))
    await isChosen('بالا راست')
    await tap('پایین چپ')
    expect(pose()).toMatchObject({ x: expect.closeTo(-0.26), y: expect.closeTo(0.36), scale: 0.4 })
    await press('اندازه', '{Home}')
    expect(pose()).toMatchObject({ x: expect.closeTo(-0.41), y: expect.closeTo(0.435), scale: 0.1 })
    await isChosen('پایین چپ')
  })

  test('stays in its corner through a drag to full size and back', async () => {
    await openPlace()
    await tap('پایین چپ')
    const finger = fingersOn(thumbOf('اندازه'))
    await finger.down([0, 0])
    await finger.move([[-240, 0]])
    await reads('اندازه', '۱۰۰٪')
    await finger.move([[0, 0]])
    await finger.lift()
    await reads('اندازه', '۴۰٪')
    await isChosen('پایین چپ')
  })

  test('stays the same when an inset that was moved by hand is resized', async () => {
    const pose = await openPlace(setOverlayPlace(withInset, 'b', { x: 0.1, y: 0.1 }))
    expect(page.getByRole('button', { pressed: true }).elements()).toEqual([])
    await press('اندازه', '{ArrowUp}')
    expect(pose()).toMatchObject({ x: 0.1, y: 0.1, scale: 0.45 })
  })
})

describe('the portrait picker', () => {
  test('can try again after a failure, and returns the link exactly as the server sent it', async () => {
    const { closed, account } = await openSheet(emptyDoc, showPortraitPicker, {
      prepare: server => server.switches.failNext('GET /media/ai-tools/portraits', { status: 500 }),
    })
    await shows('دریافت پرتره‌ها انجام نشد')
    await tap('تلاش دوباره')
    await button(/^انتخاب پرتره/)
      .first()
      .click()
    expect(await closed).toEqual({ fromGallery: false, url: portraitsOf(account)[0]?.output_url })
  })

  test("offers only the phone's gallery when every portrait lies on another host", async () => {
    const { closed } = await openSheet(emptyDoc, showPortraitPicker, {
      prepare: (_, account) => {
        for (const portrait of portraitsOf(account)) portrait.output_url = '//elsewhere.example/me.jpg'
      },
    })
    await shows('هنوز پرتره‌ای ندارید')
    await tap('انتخاب تصویر از گالری')
    expect(await closed).toEqual({ fromGallery: true, url: null })
  })
})
