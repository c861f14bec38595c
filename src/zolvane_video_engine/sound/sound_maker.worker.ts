// This worker closes itself. When the page terminates a worker that decodes, Chrome 119 and 123 may crash.
import { asEngineError } from '../engine_error'
import { makeSound } from './make_sound'
import { peaksOf } from './peaks'
import type { SoundAnswer, SoundOrder } from './sound_messages'

const answer = (message: SoundAnswer, transfer: Transferable[] = []) => postMessage(message, transfer)

addEventListener('message', async ({ data: order }: MessageEvent<SoundOrder>) => {
  if (order.type === 'stop') return close()
  try {
    if (order.type === 'peaks') return answer({ result: await peaksOf(order.content, order.count) })
    const channels = await makeSound(order.recipe, order.content)
    answer(
      { result: channels },
      channels?.map(({ buffer }) => buffer),
    )
  } catch (error) {
    const { code, message } = asEngineError(error, 'unsupported')
    answer({ failure: { code, message } })
  }
})
