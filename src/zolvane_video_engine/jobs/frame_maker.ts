import { EngineError } from '../engine_error'
import type { Size } from '../project/frame'
import { Compositor } from '../render/compositor'
import { graphics } from '../render/graphics'
import type { Pixels } from '../render/sources'
import { OUTPUT_COLOR_SPACE, packI420 } from '../render/yuv'
import type { Scene } from '../scene/draw'
import { isUntouched } from '../scene/scene'

/** In microseconds. */
export interface Timing {
  readonly timestamp: number
  readonly duration: number
}

/**
 * Makes the frames for the encoder, all of one kind, since a file has one colour space. With a GPU they are the canvas.
 * Without one they are I420: packed from the canvas, or the decoder's own where that shows the same.
 */
export class FrameMaker {
  readonly #size: Size
  readonly #canvas: OffscreenCanvas
  readonly #gl: WebGL2RenderingContext
  readonly #compositor: Compositor
  #buffers: { rgba: Uint8Array<ArrayBuffer>; planes: Uint8Array } | undefined

  constructor(size: Size) {
    this.#canvas = new OffscreenCanvas(size.width, size.height)
    const gl = this.#canvas.getContext('webgl2', graphics.settings)
    if (!gl) throw new EngineError('encoder', 'There is no WebGL 2')
    this.#size = size
    this.#gl = gl
    this.#compositor = new Compositor(gl, this.#canvas)
  }

  async make(scene: Scene, pixels: Pixels, timing: Timing): Promise<VideoFrame> {
    const { isSoftware } = this.#compositor
    const untouched = isSoftware && isUntouched(scene) ? this.#asDecoded(pixels, timing) : null
    if (untouched) return untouched
    await this.#compositor.draw(scene, pixels, this.#size)
    const frame = isSoftware ? this.#readBack(timing) : new VideoFrame(this.#canvas, { ...timing, alpha: 'discard' })
    if (!this.#gl.isContextLost()) return frame
    // Otherwise the rest of the film would be black.
    frame.close()
    throw new EngineError('encoder', 'The graphics context is lost')
  }

  /** Cut to the frame's shape here; the encoder scales it. */
  #asDecoded(pixels: Pixels, timing: Timing): VideoFrame | null {
    const [sample] = pixels.values()
    if (!sample || sample instanceof ImageBitmap) return null
    const { format, rotation, flip, colorSpace, pixelAspectRatio, visibleRect: whole } = sample
    const isAsShown = rotation === 0 && !flip && pixelAspectRatio.num === pixelAspectRatio.den
    const isOurs = Object.entries(OUTPUT_COLOR_SPACE).every(([name, value]) => colorSpace[name as 'matrix'] === value)
    const scale = Math.min(whole.width / this.#size.width, whole.height / this.#size.height)
    if (format !== 'I420' || !isAsShown || !isOurs || scale < 1) return null
    const even = (length: number) => Math.floor(length / 2 + 1e-6) * 2
    const [width, height] = [even(this.#size.width * scale), even(this.#size.height * scale)]
    const [x, y] = [whole.left + even((whole.width - width) / 2), whole.top + even((whole.height - height) / 2)]
    const decoded = sample.toVideoFrame()
    try {
      return new VideoFrame(decoded, { ...timing, visibleRect: { x, y, width, height } })
    } finally {
      decoded.close()
    }
  }

  #readBack(timing: Timing): VideoFrame {
    const gl = this.#gl
    const { width, height } = this.#size
    this.#buffers ??= { rgba: new Uint8Array(width * height * 4), planes: new Uint8Array(width * height * 1.5) }
    const { rgba, planes } = this.#buffers
    gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, rgba)
    packI420(new Uint32Array(rgba.buffer), this.#size, planes)
    const shape = { format: 'I420', codedWidth: width, codedHeight: height, colorSpace: OUTPUT_COLOR_SPACE } as const
    return new VideoFrame(planes, { ...timing, ...shape })
  }
}
