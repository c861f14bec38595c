import type { Container } from '~/platform/providers/container'
import { AppException } from '../network/api_error'
import type { JsonObject } from '../network/json'
import { earlierStands, sendOnce } from '../network/send_once'
import { fingerprintOf, KEPT } from '../network/unsettled_requests'
import { netCredits } from '../plan/billing_models'
import { creditMeterBalanceProvider } from '../plan/credit_balance_provider'

export const AI_REQUEST = 'درخواست'

/**
 * Sends a request that costs credits. The server lists no such requests: after a lost answer only the balance tells
 * whether this one was paid for, so the agent is told, and the next press makes another. `subject` as for `sendOnce`.
 */
export async function payOnce<Made>(
  container: Container,
  subject: string,
  body: JsonObject,
  send: () => Promise<Made>,
  /** Where the agent finds what she has paid for, if its answer was lost. */
  whereabouts: (body: JsonObject) => string,
): Promise<Made> {
  const answer = await sendOnce(container, {
    name: AI_REQUEST,
    subject: `${KEPT}${subject}`,
    content: { kind: body.kind, fingerprint: fingerprintOf(body) },
    send: async () => ({ made: await send() }),
    read: async () => [{ id: String(netCredits(await container.refresh(creditMeterBalanceProvider))) }],
    isMade: () => true,
    whereabouts,
  })
  if ('made' in answer) return answer.made
  throw new AppException(earlierStands(AI_REQUEST, whereabouts(body)))
}
