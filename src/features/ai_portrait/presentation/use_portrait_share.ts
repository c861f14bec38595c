import { useState } from 'react'
import { fetchMediaProvider } from '~/core/media/fetch_media'
import { shareFiles } from '~/core/share/share_files'
import { ZToast } from '~/design_system/overlays/z_toast'
import { useNavigator } from '~/platform/navigation/page'
import { useContainer } from '~/platform/providers/react'
import { useLifetime } from '~/platform/state/latest'
import { portraitFile } from '../data/portrait_file'

export function usePortraitShare(url: string | null, text: string) {
  const container = useContainer()
  const nav = useNavigator()
  const lifetime = useLifetime()
  const [isSharing, setSharing] = useState(false)

  async function share() {
    const { signal } = lifetime
    setSharing(true)
    try {
      const content = await container.read(fetchMediaProvider)(url ?? '', { signal })
      await shareFiles(nav, { files: [portraitFile(url ?? '', content)], text, title: 'پرترهٔ زولِوان' })
    } catch {
      if (!signal.aborted) ZToast.error('اشتراک‌گذاری تصویر انجام نشد؛ اتصال را بررسی کنید.')
    }
    setSharing(false)
  }

  return { share, isSharing }
}
