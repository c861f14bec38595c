import { picture } from '../tracer/materials.js'

function rosette(context, x, y, radius, petals, colors, stretch = 1) {
  colors.forEach((color, ring) => {
    const size = radius * (1 - ring / colors.length)
    context.beginPath()
    for (let step = 0; step <= 160; step++) {
      const angle = (step / 80) * Math.PI
      const reach = size * (0.82 + 0.18 * Math.abs(Math.cos((angle * petals) / 2 + (ring * Math.PI) / 2)))
      context.lineTo(x + Math.cos(angle) * reach * stretch, y + Math.sin(angle) * reach)
    }
    context.fillStyle = color
    context.fill()
  })
}

/** A Persian carpet: borders, a flowered field and a medallion. */
export const carpet = ([field, border, ivory, gold]) =>
  picture(900, 600, context => {
    const frame = (inset, color) => {
      context.fillStyle = color
      context.fillRect(inset, inset, 900 - 2 * inset, 600 - 2 * inset)
    }
    for (const [inset, color] of [
      [0, field],
      [8, ivory],
      [14, gold],
      [20, border],
      [72, gold],
      [78, ivory],
      [84, field],
    ])
      frame(inset, color)
    for (let x = 46; x < 880; x += 42.5) for (const y of [46, 554]) rosette(context, x, y, 18, 8, [ivory, field, gold])
    for (let y = 88; y < 530; y += 42.3) for (const x of [46, 854]) rosette(context, x, y, 18, 8, [ivory, field, gold])
    for (let column = 0; column < 25; column++) {
      for (let row = 0; row < 15; row++) {
        const isLarge = (column + row) % 2 === 0
        rosette(
          context,
          102 + column * 29,
          101 + row * 28.4,
          isLarge ? 12 : 6,
          6,
          isLarge ? [gold, border, ivory] : [ivory, field],
        )
      }
    }
    for (const x of [250, 650]) rosette(context, x, 300, 38, 8, [ivory, border, gold, field])
    rosette(context, 450, 300, 140, 16, [ivory, border, border, gold, field, ivory, border, gold], 1.3)
  })

/** A print of hills under a sun, or of arches, in a white mount. */
export const artwork = (chance, colors) =>
  picture(300, 380, context => {
    context.fillStyle = '#efe4d2'
    context.fillRect(0, 0, 300, 380)
    const hasHills = chance.fraction() < 0.55
    rosette(context, chance.between(90, 210), 110, 40, 0, ['#d9a04b'])
    colors.forEach((color, layer) => {
      const phase = chance.between(0, 6)
      context.beginPath()
      if (hasHills) {
        context.moveTo(0, 380)
        for (let x = 0; x <= 300; x += 5) context.lineTo(x, 180 + layer * 55 + 26 * Math.sin(x / 55 + phase))
        context.lineTo(300, 380)
      } else context.roundRect(55 + layer * 28, 150 + layer * 36, 190 - layer * 56, 300, [100, 100, 0, 0])
      context.fillStyle = color
      context.fill()
    })
    context.strokeStyle = '#f7f5f0'
    context.lineWidth = 56
    context.strokeRect(0, 0, 300, 380)
  })

export const signboard = (text, color) =>
  picture(
    900,
    150,
    context => {
      context.fillStyle = color
      context.fillRect(0, 0, 900, 150)
      Object.assign(context, {
        fillStyle: '#fff3d6',
        font: '800 88px Vazirmatn',
        textAlign: 'center',
        direction: 'rtl',
      })
      context.fillText(text, 450, 102)
    },
    { glow: 0.3 },
  )
