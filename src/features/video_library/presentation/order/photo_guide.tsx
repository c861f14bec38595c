import { appEnvProvider } from '~/core/config/app_env'
import { toPersianDigits } from '~/core/utils/number'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { ZSection } from '~/design_system/content/z_section'
import { useProvider } from '~/platform/providers/react'
import IconTips from '~icons/ic/outline-tips-and-updates'

const SAMPLES = ['sample-3.jpg', 'sample-4.jpg']
const RULES = [
  'واضح، باکیفیت و بدون تاری',
  'نور کافی و طبیعی روی صورت',
  'تمام‌رخ و نگاه مستقیم به دوربین',
  'حالت طبیعی و بدون فیلتر سنگین',
  'بدون مو روی چشم، عینک آفتابی یا ماسک',
]

export function PhotoGuide() {
  const env = useProvider(appEnvProvider)
  return (
    <ZSection variant="boxed" title="راهنمای عکس مناسب" icon={IconTips} testId="video-section-guide">
      <div className="grid grid-cols-2 gap-2">
        {SAMPLES.map((name, index) => {
          const label = `نمونه عکس مناسب ${toPersianDigits(index + 1)}`
          return (
            <ZNetworkImage
              key={name}
              url={env.panelPage(`/video-library/${name}`)}
              label={label}
              retries
              className="h-20 rounded-sm [&_img]:object-[50%_28%]"
              testId={`video-sample-${label}`}
            />
          )
        })}
      </div>
      <ol className="mt-3 flex flex-col gap-1 text-body-small">
        {RULES.map((rule, index) => (
          <li key={rule} className="flex gap-2">
            <b className="w-[1em] shrink-0 text-center text-accent-foreground">{toPersianDigits(index + 1)}</b>
            {rule}
          </li>
        ))}
      </ol>
    </ZSection>
  )
}
