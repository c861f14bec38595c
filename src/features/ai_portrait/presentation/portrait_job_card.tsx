import type { AiJob, AiJobStatus } from '~/core/ai_tools/ai_tools_models'
import { useResolvedLink } from '~/core/media/use_resolved_link'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { ZStatusHeader, type ZStatusHeaderProps } from '~/design_system/content/z_status_header'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZStepper } from '~/design_system/states/z_stepper'
import { useNavigator } from '~/platform/navigation/page'
import IconWallet from '~icons/ic/outline-account-balance-wallet'
import IconSparkle from '~icons/ic/outline-auto-awesome'
import IconInfo from '~icons/ic/outline-info'
import IconShare from '~icons/ic/outline-share'
import IconCheck from '~icons/ic/round-check'
import IconError from '~icons/ic/round-error-outline'
import IconHelp from '~icons/ic/round-help-outline'
import IconSyncProblem from '~icons/ic/round-sync-problem'
import { PORTRAIT_TITLE } from '../domain/portrait_texts'
import { usePortraitShare } from './use_portrait_share'

const STEPS = ['ثبت', 'صف', 'ساخت', 'آماده']

const ACTIVE = {
  icon: IconSparkle,
  tone: 'brand',
  subtitle: 'می‌توانید از صفحه خارج شوید؛ نتیجه در «پرتره‌های من» ذخیره می‌شود.',
} as const

const LOOKS: Record<AiJobStatus, ZStatusHeaderProps & { step?: number }> = {
  queued: { ...ACTIVE, title: 'در صف پردازش', step: 1 },
  running: { ...ACTIVE, title: 'در حال ساخت پرتره…', step: 2 },
  done: {
    icon: IconCheck,
    tone: 'success',
    title: 'پرتره آماده است',
    subtitle: 'در «پرتره‌های من» ذخیره شد و در ویدیوها قابل انتخاب است.',
  },
  failed: { icon: IconError, tone: 'danger', title: 'ساخت پرتره ناموفق بود' },
  unknown: { icon: IconHelp, tone: 'neutral', title: 'وضعیت درخواست نامشخص است', step: 0 },
}

interface PortraitJobCardProps {
  job: AiJob
  pollError: string | null
  isOffCovers: boolean
  onView: () => void
}

export function PortraitJobCard({ job, pollError, isOffCovers, onView }: PortraitJobCardProps) {
  const nav = useNavigator()
  const url = useResolvedLink(job.outputUrl)
  const { share, isSharing } = usePortraitShare(url, PORTRAIT_TITLE)
  const { step, ...header } = LOOKS[job.status]
  const openCredits = () => nav.push('/billing#credits')
  return (
    <ZCard className="flex flex-col gap-4">
      <ZStatusHeader {...header} />
      {step !== undefined && <ZStepper steps={STEPS} current={step} gap="gap-1" />}
      {job.status === 'failed' && (
        <ZNotice
          tone="danger"
          icon={IconInfo}
          text={job.error || 'ساخت ناموفق بود؛ وضعیت اعتبار را در کیف پول بررسی کنید.'}
          action={
            <ZButton label="وضعیت اعتبار" icon={IconWallet} variant="outline" size="sm" onPressed={openCredits} />
          }
        />
      )}
      {pollError && <ZNotice tone="warning" icon={IconSyncProblem} text={pollError} />}
      {job.status === 'done' && url && (
        <>
          <ZPressable
            onTap={onView}
            haptic="light"
            semanticLabel="نمایش بزرگ پرتره"
            className="mx-auto w-full max-w-80 rounded-md"
          >
            <ZNetworkImage url={url} className="aspect-4/5 rounded-md" />
          </ZPressable>
          {isOffCovers && <p className="text-center text-body-small">این پرتره روی کاور ویدیوها قرار نمی‌گیرد.</p>}
          <ZButton
            label="اشتراک‌گذاری"
            icon={IconShare}
            variant="outline"
            expand
            loading={isSharing}
            onPressed={share}
          />
        </>
      )}
    </ZCard>
  )
}
