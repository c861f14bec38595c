import { AppException } from '../network/api_error'

export class MediaUploadException extends AppException {
  override name = 'MediaUploadException'
  /** Whether sending the same file again can succeed. */
  readonly retryable: boolean

  constructor(message: string, { retryable = false, ...options }: { retryable?: boolean; cause?: unknown } = {}) {
    super(message, options)
    this.retryable = retryable
  }
}
