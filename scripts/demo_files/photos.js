import { repeatableChance } from '../../server/store.ts'
import * as exteriors from './scenes/exteriors.js'
import * as interiors from './scenes/interiors.js'
import { fullSphere, lens, render } from './tracer/render.js'
import { Stage } from './tracer/stage.js'

const build = (name, n) =>
  ({ ...exteriors, ...interiors })[name](new Stage(repeatableChance((n + name.length) * 104_729_017)), n)

export function drawPhoto(name, n) {
  const scene = build(name, n)
  return render(scene, lens(scene.view, 3 / 2), 1200, 800)
}

export function drawPanorama(name, n, width) {
  const scene = build(name, n)
  return render(scene, fullSphere(scene.middle), width, width / 2)
}
