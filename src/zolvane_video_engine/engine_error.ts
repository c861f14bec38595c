import { TransportError } from '~/platform/network/http'

export type EngineErrorCode =
  /** Another export or reverse is under way. */
  | 'busy'
  /** A file is gone, or the disk is full. */
  | 'io'
  | 'decoder'
  | 'encoder'
  | 'muxer'
  /** A file that is no media, is cut short, or has a codec that this phone lacks. */
  | 'unsupported'
  | 'invalid_project'
  /** A part of the engine could not be fetched. */
  | 'offline'
  | 'unknown'

/** The code decides what the agent reads. The message is for developers, unless it is a project's Persian problem. */
export class EngineError extends Error {
  override readonly name = 'EngineError'
  readonly code: EngineErrorCode

  constructor(code: EngineErrorCode, message: string, options?: ErrorOptions) {
    super(message, options)
    this.code = code
  }
}

const FILE_FAILURES = ['QuotaExceededError', 'NotFoundError', 'NotReadableError', 'NoModificationAllowedError']

/** `code` is for a failure that does not tell its own kind. */
export function asEngineError(cause: unknown, code: EngineErrorCode): EngineError {
  if (cause instanceof EngineError) return cause
  return new EngineError(ownCodeOf(cause) ?? code, String(cause), { cause })
}

function ownCodeOf(cause: unknown): EngineErrorCode | null {
  if (cause instanceof TransportError) return 'offline'
  return cause instanceof DOMException && FILE_FAILURES.includes(cause.name) ? 'io' : null
}

/** Of a worker. Only an error of its code has a message. */
export function workerError({ message }: ErrorEvent): EngineError {
  return message ? new EngineError('unknown', message) : new EngineError('offline', 'The worker did not load')
}

export function failsAs<T>(code: EngineErrorCode, work: Promise<T>): Promise<T> {
  return work.catch(cause => Promise.reject(asEngineError(cause, code)))
}
