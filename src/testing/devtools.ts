import { cdp } from 'vitest/browser'

/** A command of the browser's own protocol. */
export const send = (method: string, parameters: object) =>
  (cdp() as { send(method: string, parameters: object): Promise<unknown> }).send(method, parameters)
