import { FRAGMENT_SHADER, VERTEX_SHADER } from './layer_shader'

export type Uniforms = Record<string, readonly number[]>

/** The layer shader with some of its steps switched on. */
export class LayerProgram {
  readonly #gl: WebGL2RenderingContext
  readonly #program: WebGLProgram
  readonly #uniforms = new Map<string, { location: WebGLUniformLocation | null; type: number }>()

  constructor(gl: WebGL2RenderingContext, defines: readonly string[]) {
    this.#gl = gl
    const program = gl.createProgram()
    this.#program = program
    const head = ['#version 300 es', ...defines.map(define => `#define ${define}`)].join('\n')
    const shaders = [
      compile(gl, gl.VERTEX_SHADER, head + VERTEX_SHADER),
      compile(gl, gl.FRAGMENT_SHADER, head + FRAGMENT_SHADER),
    ]
    for (const shader of shaders) gl.attachShader(program, shader)
    gl.linkProgram(program)
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
      throw new Error(`${gl.getProgramInfoLog(program)} ${shaders.map(shader => gl.getShaderInfoLog(shader))}`)
    }
    for (let index = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) - 1; index >= 0; index--) {
      const { name, type } = gl.getActiveUniform(program, index) as WebGLActiveInfo
      this.#uniforms.set(name.replace('[0]', ''), { location: gl.getUniformLocation(program, name), type })
    }
  }

  /** Matrices are given column by column. */
  draw(uniforms: Uniforms): void {
    const gl = this.#gl
    gl.useProgram(this.#program)
    for (const [name, { location, type }] of this.#uniforms) {
      const values = uniforms[name]
      if (!values) continue
      if (type === gl.SAMPLER_2D) gl.uniform1iv(location, values)
      else if (type === gl.FLOAT) gl.uniform1fv(location, values)
      else if (type === gl.FLOAT_VEC2) gl.uniform2fv(location, values)
      else if (type === gl.FLOAT_VEC3) gl.uniform3fv(location, values)
      else if (type === gl.FLOAT_VEC4) gl.uniform4fv(location, values)
      else if (type === gl.FLOAT_MAT3x2) gl.uniformMatrix3x2fv(location, false, values)
      else gl.uniformMatrix4x3fv(location, false, values)
    }
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4)
  }
}

function compile(gl: WebGL2RenderingContext, type: number, source: string): WebGLShader {
  const shader = gl.createShader(type) as WebGLShader
  gl.shaderSource(shader, source)
  gl.compileShader(shader)
  return shader
}
