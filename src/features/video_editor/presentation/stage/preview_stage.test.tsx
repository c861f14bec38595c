import { expect, test } from 'vitest'
import { type Locator, page } from 'vitest/browser'
import { fingersOn, tapWithFinger } from '~/testing/fingers'
import { button } from '~/testing/locators'
import { openComponent } from '~/testing/open_app'
import { newImageOverlay, newText } from '~/zolvane_video_engine/project/video_project'
import { layoutText, loadTextFonts } from '~/zolvane_video_engine/scene/layout_text'
import { docOf, video } from '../../model/docs_testing'
import { EditorController } from '../../model/editor_controller'
import { withProject, withSize } from '../../model/editor_doc'
import { PreviewStage } from './preview_stage'

const title = newText({ id: 't', text: 'فروش', start: 0, end: 2, x: 0, y: 0.25 })
const logo = newImageOverlay({ id: 'logo', path: 'logo.png', y: 0.75 })
const doc = withSize(withProject(docOf(video('a')), { textClips: [title], imageOverlays: [logo] }), logo.path, {
  width: 200,
  height: 100,
})
const FRAME = { width: 180, height: 320 }

const stage = page.getByTestId('layer-handles')
const textHandle = button('جای متن «فروش»')
const logoHandle = button('جای تصویر روی ویدیو')
const sizeOf = (element: Element | null) => {
  const { width = 0, height = 0 } = element?.getBoundingClientRect() ?? {}
  return [Math.round(width), Math.round(height)]
}
const outlineOf = (handle: Locator) => sizeOf(handle.element().firstElementChild)

async function openStage(editable = true) {
  const controller = new EditorController(doc)
  await openComponent(() => (
    <div className="h-80">
      <PreviewStage controller={controller} preview={null} aspect={9 / 16} busy={false} editable={editable} />
    </div>
  ))
  await expect.element(textHandle).toBeVisible()
  await loadTextFonts()
  await Promise.allSettled(document.getAnimations().map(({ finished }) => finished))
  return controller
}

async function hold(handle: Locator, x: number, y: number) {
  const fingers = fingersOn(handle.element())
  await fingers.down([0, 0])
  await fingers.move([[x, y]], { steps: 5 })
  return fingers
}

test('the handles mirror what the engine draws, for the layers at the playhead and the selected one', async () => {
  const controller = await openStage()
  const drawn = layoutText(title.text, title, FRAME)
  expect(sizeOf(stage.element())).toEqual([180, 320])
  await expect.poll(() => outlineOf(textHandle)).toEqual([Math.round(drawn.width), Math.round(drawn.height)])
  expect(outlineOf(logoHandle)).toEqual([36, 18])
  expect(sizeOf(logoHandle.element())).toEqual([48, 48])

  await tapWithFinger(textHandle.element())
  await expect.element(textHandle).toHaveAttribute('aria-pressed', 'true')
  controller.seek(2)
  controller.apply(withProject(doc, { imageOverlays: [{ ...logo, shape: 'circle' }] }))
  await expect.poll(() => outlineOf(logoHandle)).toEqual([36, 36])
  await expect.element(textHandle).toBeVisible()
  await tapWithFinger(stage.element())
  await expect.element(textHandle).not.toBeInTheDocument()
})

test('a drag starts at the drawn centre and is one undo step; cancelled outside the frame, it ends at the edge', async () => {
  const controller = await openStage()
  const drawn = layoutText(title.text, title, FRAME)
  const fingers = await hold(textHandle, 45, 32)
  expect(controller.state).toMatchObject({ revision: 0, selection: { kind: 'text', id: 't' } })
  await fingers.lift()
  expect(controller.doc.project.textClips[0]).toMatchObject({
    x: expect.closeTo((drawn.left + drawn.width / 2 + 45) / 180),
    y: expect.closeTo(0.35),
  })

  await (await hold(logoHandle, 140, 0)).cancel()
  await expect.poll(() => controller.state.revision).toBe(2)
  expect(controller.doc.project.imageOverlays[0]?.x).toBe(1)
  controller.undo()
  controller.undo()
  expect(controller.doc).toBe(doc)
})

test('while editing is disabled, touches on the stage do nothing', async () => {
  const controller = await openStage(false)
  controller.select({ kind: 'text', id: 't' })
  await (await hold(logoHandle, 60, 0)).lift()
  await tapWithFinger(stage.element())
  expect(controller.state).toMatchObject({ doc, selection: { id: 't' } })
})
