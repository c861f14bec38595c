import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { swipe } from '~/testing/device'
import { fingersOn, tapWithFinger, withoutRest } from '~/testing/fingers'
import { button, shows, tap } from '~/testing/locators'
import { docOf, fullEngine, photo, video } from '../../../model/docs_testing'
import { emptyDoc } from '../../../model/editor_doc'
import { addVideoOverlay } from '../../../model/edits/video_overlay_edits'
import { clipById, layerClipById } from '../../../model/lookups'
import { chosen, isChosen, openSheet, press, reads, slider, thumbOf, toggle, undoAll } from '../sheets_testing'
import * as sheets from '../tool_sheets'

describe('every tool sheet', () => {
  const openZoom = () => openSheet(docOf(video('a')), (nav, editor) => sheets.showZoomSheet(nav, editor, 'a'))

  test('follows a drag live, and makes one undo step of it', async () => {
    const { editor } = await openZoom()
    const { lift } = await swipe(thumbOf('بزرگ‌نمایی تصویر'), -150, 0, { shouldLift: false })
    await expect.poll(() => clipById(editor.doc, 'a')?.zoom).toBeGreaterThan(1.3)
    expect(editor.state.revision).toBe(0)
    await lift()
    await expect.poll(() => editor.state.revision).toBe(1)
    expect(undoAll(editor)).toBe(1)
    await reads('بزرگ‌نمایی تصویر', '۱×')
  })

  test('commits a drag that is still under way when it closes', async () => {
    const { editor, closed, nav } = await openZoom()
    await swipe(thumbOf('بزرگ‌نمایی تصویر'), -150, 0, { shouldLift: false })
    nav.dismiss(nav.top.key)
    await closed
    expect(editor.state.revision).toBe(1)
    expect(clipById(editor.doc, 'a')?.zoom).toBeGreaterThan(1)
  })

  test('is empty while its item is gone', async () => {
    const { editor } = await openZoom()
    editor.apply(emptyDoc)
    await expect.element(page.getByRole('slider')).not.toBeInTheDocument()
    editor.undo()
    await reads('بزرگ‌نمایی تصویر', '۱×')
  })
})

test('a constant speed replaces a speed curve, and the sheet shows the new length', async () => {
  const speedPoints = [0, 1].map(at => ({ at, speed: 0.5 }))
  const doc = docOf(video('a', 10, { speedPoints }))
  const { editor } = await openSheet(doc, (nav, editor) => sheets.showSpeedSheet(nav, editor, 'a'))
  await tap('۲×')
  await shows('مدت کلیپ: ۱۰٫۰ ← ۵٫۰ ثانیه')
  expect(clipById(editor.doc, 'a')?.speedPoints).toBeNull()
  await press('سرعت دلخواه', '{ArrowUp}')
  await reads('سرعت دلخواه', '۲٫۰۵×')
  expect(page.getByRole('button', { pressed: true }).elements()).toEqual([])
})

test('the fade-in of an inset wins over its fade-out, and muting remembers its volume', async () => {
  const { doc } = addVideoOverlay(docOf(video('a')), video('b', 1.5, { fadeIn: 1, volume: 1.5 }), 0)
  const { editor, show } = await openSheet(doc, (nav, editor) => sheets.showFadeSheet(nav, editor, 'b'))
  await press('محو خروج', '{End}')
  await reads('محو خروج', '۰٫۵ ثانیه')
  await press('محو ورود', '{End}')
  expect(layerClipById(editor.doc, 'b')).toMatchObject({ fadeIn: 1.5, fadeOut: 0 })

  await show((nav, editor) => sheets.showClipVolumeSheet(nav, editor, 'b'))
  await toggle('بی‌صدا')
  await reads('بلندی صدا', '۰٪')
  await toggle('بی‌صدا')
  await reads('بلندی صدا', '۱۵۰٪')
  await press('بلندی صدا', '{Home}')
  await toggle('بی‌صدا')
  await reads('بلندی صدا', '۱۰۰٪')
})

test('a photo can be shown only for as long as the video has room', async () => {
  await openSheet(docOf(video('a', 38), photo('p')), (nav, editor) =>
    sheets.showPhotoDurationSheet(nav, editor, 'p', 45),
  )
  await press('مدت', '{End}')
  await reads('مدت', '۷٫۰ ثانیه')
})

test('a transition that the engine offers is chosen, timed, and applied to all clips or removed from them', async () => {
  const engine = { ...fullEngine, transitions: new Set(['dissolve', 'fade']) }
  const { editor } = await openSheet(docOf(video('a'), video('b'), video('c')), (nav, editor) =>
    sheets.showTransitionSheet(nav, editor, 'b', engine, () => null),
  )
  const transitions = () => editor.doc.project.clips.map(clip => `${clip.transition} ${clip.transitionDuration}`)
  const cards = page.getByRole('group', { name: 'ترنزیشن‌ها' }).getByRole('button').elements()
  expect(cards.map(card => card.textContent)).toEqual(['بدون (برش)', 'محو', 'حل‌شدن'])
  await expect.element(slider('مدت گذر')).toBeDisabled()

  await tap('محو')
  await reads('مدت گذر', '۰٫۵ ثانیه')
  await press('مدت گذر', '{ArrowUp}')
  await tap('حل‌شدن')
  await tap('اعمال روی همهٔ کلیپ‌ها')
  await shows('ترنزیشن روی همهٔ کلیپ‌ها گذاشته شد.')
  expect(transitions()).toEqual([' 0', 'dissolve 0.6', 'dissolve 0.6'])

  await tap('بدون (برش)')
  await tap('اعمال روی همهٔ کلیپ‌ها')
  expect(transitions()).toEqual([' 0', ' 0', ' 0'])
})

describe('the speed curve', () => {
  async function openCurve() {
    const { editor } = await openSheet(docOf(video('a')), (nav, editor) => sheets.showSpeedCurveSheet(nav, editor, 'a'))
    return { editor, curve: () => clipById(editor.doc, 'a')?.speedPoints }
  }
  const handle = (index: number) => page.getByTestId(`speed-point-${index}`).element()

  test('takes a template, and can be removed', async () => {
    const { curve } = await openCurve()
    expect(chosen('بدون الگو').query()).toBeNull()
    await tap('Ramp')
    await isChosen('Ramp')
    await shows('طول کلیپ: ۱۰٫۰ ثانیه از فایل ← ۹٫۲ ثانیه در ویدیو')
    await tap('برداشتن منحنی')
    expect(curve()).toBeNull()
    await expect.element(button('برداشتن منحنی')).not.toBeInTheDocument()
  })

  test('gets a point by a tap, moves it along one axis at a time, and loses it by a long press', async () => {
    const { editor, curve } = await openCurve()
    const graph = page.getByTestId('speed-curve-graph').element()
    graph.scrollIntoView({ block: 'center' })
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())

    await tapWithFinger(graph, [-graph.clientWidth / 4, 40])
    await expect.poll(() => curve()?.[1]).toEqual({ at: expect.closeTo(0.25, 1), speed: 1 })
    const at = curve()?.[1]?.at
    const slow = fingersOn(handle(1))
    await slow.down([0, 0])
    await slow.move([[3, -8]])
    vi.advanceTimersByTime(1000)
    await slow.move([[15, -40]])
    await slow.lift()
    await expect.poll(() => curve()?.[1]).toEqual({ at, speed: expect.closeTo(2, 1) })
    const speed = curve()?.[1]?.speed
    await swipe(handle(1), 270, 20)
    await expect.poll(() => curve()?.[1]).toEqual({ at: 0.99, speed })
    await swipe(handle(0), 0, -150)
    await expect.element(button('نقطهٔ ۱، ۴×')).toBeVisible()

    await fingersOn(handle(1)).down([-17, 0])
    vi.advanceTimersByTime(1000)
    await expect.poll(() => curve()?.length).toBe(2)
    expect(undoAll(editor)).toBe(5)
  })

  test('keeps its ends in place, and gets no point from the click that ends a drag by mouse', async () => {
    const { curve } = await openCurve()
    const graph = page.getByTestId('speed-curve-graph')
    await withoutRest(() => page.getByTestId('speed-point-0').dropTo(graph))
    expect(curve()).toBeNull()
    await withoutRest(() => page.getByTestId('speed-point-0').dropTo(graph, { targetPosition: { x: 40, y: 10 } }))
    await expect.poll(() => curve()?.[0]?.speed).toBeGreaterThan(3)
    expect(curve()).toHaveLength(2)
  })
})
