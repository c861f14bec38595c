// Changes the sample rate of a sound. Web Audio would draw straight lines between the samples, which adds a whistle to
// music of 44.1 kHz.
import { breathe } from './breathe'
import { type Pcm, SAMPLE_RATE, type Samples, silence } from './pcm'

const TAPS = 16
const PHASES = 256
const CHUNK = 4096

/** The same sound at the mix's rate. */
export async function resample(source: Pcm): Promise<Pcm> {
  const step = source.sampleRate / SAMPLE_RATE
  if (step === 1) return source
  const output = silence(source.channels.length, Math.ceil(source.channels[0].length / step), SAMPLE_RATE)
  const weights = lowPass(Math.min(1, 1 / step))
  for (const [index, target] of output.channels.entries()) {
    for (let at = 0; at < target.length; at += CHUNK) {
      fill(target.subarray(at, at + CHUNK), source.channels[index] ?? source.channels[0], at * step, step, weights)
      await breathe()
    }
  }
  return output
}

function fill(target: Samples, samples: Samples, start: number, step: number, weights: Samples) {
  for (let index = 0; index < target.length; index++) {
    const position = start + index * step
    const whole = Math.floor(position)
    const first = whole - TAPS / 2 + 1
    const row = Math.floor((position - whole) * PHASES) * TAPS
    const end = Math.min(TAPS, samples.length - first)
    let sum = 0
    for (let tap = Math.max(0, -first); tap < end; tap++) sum += (samples[first + tap] ?? 0) * (weights[row + tap] ?? 0)
    target[index] = sum
  }
}

/** A windowed sinc: one row of weights for each position between two samples. */
function lowPass(cutoff: number) {
  return Float32Array.from({ length: PHASES * TAPS }, (_, index) => {
    const x = Math.PI * ((index % TAPS) - TAPS / 2 + 1 - (Math.floor(index / TAPS) + 0.5) / PHASES)
    return (Math.sin(cutoff * x) / x) * Math.cos(x / TAPS) ** 2
  })
}
