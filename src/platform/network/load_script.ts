import { TransportError } from './http'

/** A script that is fetched on demand fails as a `TypeError` when the line is down; this says what really happened. */
export function loadScript<T>(script: Promise<T>): Promise<T> {
  return script.catch(cause => Promise.reject(new TransportError('The script did not load', { cause })))
}
