/** What even a cheap phone's GPU takes. */
export const MAX_TEXTURE_SIDE = 4096

export const graphics = {
  settings: { alpha: false, antialias: false, depth: false, preserveDrawingBuffer: true } as WebGLContextAttributes,

  /** Where the processor stands in for a GPU, other ways into and out of a texture are the quick ones. */
  isSoftware(gl: WebGL2RenderingContext): boolean {
    const names = gl.getExtension('WEBGL_debug_renderer_info')
    return /SwiftShader|llvmpipe/i.test(gl.getParameter(names?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER))
  },

  /** A page may have only a few contexts, and the collector is slow to free one. */
  release: (gl: WebGL2RenderingContext): void => gl.getExtension('WEBGL_lose_context')?.loseContext(),
}
