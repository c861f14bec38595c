import { ZKeyLoader } from '../brand/z_key_loader'
import { ZPlatformLogo } from '../brand/z_platform_logo'
import { ZolvaneLogo } from '../brand/zolvane_logo'

const PLATFORMS = ['telegram', 'bale', 'instagram', 'zolvane'] as const

export function Section() {
  return (
    <>
      <div className="flex flex-col items-center gap-4 rounded-lg bg-gray-0 p-4">
        <ZolvaneLogo height={76} />
        <ZolvaneLogo height={40} />
      </div>
      {[64, 20].map(size => (
        <div key={size} className="flex justify-center gap-4">
          {PLATFORMS.map(platform => (
            <ZPlatformLogo key={platform} platform={platform} size={size} />
          ))}
        </div>
      ))}
      <ZKeyLoader size={112} message="زولِوان برای انتخابی که با آن زندگی می‌کنید" />
    </>
  )
}
