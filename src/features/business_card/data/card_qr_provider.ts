import { watchSignedInClient } from '~/core/network/api_client_provider'
import { AppException } from '~/core/network/api_error'
import { futureProvider } from '~/platform/providers/container'

/** The QR code of the agent's public address: a file to share, and a URL that shows it. */
export const cardQrProvider = futureProvider(
  async ref => {
    const png = await watchSignedInClient(ref).download('/me/business-card/qr', { cancelToken: ref.signal })
    if (!(await png.slice(0, 4).text()).endsWith('PNG')) throw new AppException('تصویر کیوآر خوانده نشد.')
    ref.signal.throwIfAborted()
    const file = new File([png], 'zolvane-qr.png', { type: 'image/png' })
    const url = URL.createObjectURL(file)
    ref.onDispose(() => URL.revokeObjectURL(url))
    return { file, url }
  },
  { autoDispose: true },
)
