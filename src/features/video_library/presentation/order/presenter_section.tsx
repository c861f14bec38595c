import { appEnvProvider } from '~/core/config/app_env'
import { mediaOrWebUrl } from '~/core/media/media_preview_url'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { ZSection } from '~/design_system/content/z_section'
import { cx } from '~/design_system/cx'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useContainer, useProvider } from '~/platform/providers/react'
import { useStore } from '~/platform/state/store'
import IconFace from '~icons/ic/outline-face'
import IconPerson from '~icons/ic/outline-person'
import IconSpeaker from '~icons/ic/outline-record-voice-over'
import IconAdd from '~icons/ic/round-add'
import { videoPortraitsProvider } from '../../data/video_api'
import { ChoiceGroup } from './choice_group'
import type { OrderController } from './order_controller'

interface PresenterProps {
  form: OrderController
  onOpenPortraits: () => void
}

export function PresenterSection({ form, onOpenPortraits }: PresenterProps) {
  const { presenterMode, gender, errors } = useStore(form, ({ order: { presenterMode, gender }, errors }) => ({
    presenterMode,
    gender,
    errors,
  }))
  const field = presenterMode === 'portrait' ? 'presenter_portrait_url' : 'gender'
  return (
    <ZSection variant="boxed" title="شخصیت ویدیو" icon={IconSpeaker} testId="video-section-presenter">
      <ChoiceGroup
        group="mode"
        label="شخصیت ویدیو"
        options={{ generated: 'شخصیت هوش مصنوعی', portrait: 'پرتره خودم' }}
        selected={presenterMode}
        onChanged={presenterMode => form.change({ presenterMode })}
      />
      <div data-field={field} className="mt-4 flex flex-col gap-2">
        {field === 'gender' ? (
          <ChoiceGroup
            group="gender"
            label="جنسیت شخصیت ویدیو"
            options={{ male: 'مرد', female: 'زن' }}
            selected={gender}
            onChanged={gender => form.change({ gender }, 'gender')}
            isRow
          />
        ) : (
          <>
            <div>
              <h3 className="text-title-small">انتخاب پرتره برای ویدیو</h3>
              <p className="text-body-small">یکی از پرتره‌های ساخته‌شده را به‌عنوان شخصیت ویدیو انتخاب کنید.</p>
            </div>
            <div className="flex">
              <NewPortraitButton label="ساخت پرتره جدید" onPressed={onOpenPortraits} />
            </div>
            <Portraits form={form} onOpenPortraits={onOpenPortraits} />
          </>
        )}
        {errors[field] && (
          <p role="alert" className="text-body-small text-destructive">
            {errors[field]}
          </p>
        )}
      </div>
    </ZSection>
  )
}

function NewPortraitButton(button: { label: string; onPressed: () => void }) {
  return <ZButton icon={IconAdd} variant="outline" size="sm" {...button} />
}

function Portraits({ form, onOpenPortraits }: PresenterProps) {
  const container = useContainer()
  const { value: portraits = [], isLoading, error } = useProvider(videoPortraitsProvider)
  const chosen = useStore(form, state => state.order.portraitUrl)
  if (isLoading) {
    return (
      <ZSkeleton className="grid grid-cols-2 gap-2">
        <div className="aspect-4/5 rounded-md bg-muted" />
        <div className="aspect-4/5 rounded-md bg-muted" />
      </ZSkeleton>
    )
  }
  if (error !== undefined) {
    return (
      <ZRetryNotice
        tone="warning"
        title="دریافت پرتره‌ها ممکن نشد"
        error="اتصال را بررسی کنید و دوباره تلاش کنید."
        onRetry={() => container.invalidate(videoPortraitsProvider)}
      />
    )
  }
  if (portraits.length === 0) {
    return (
      <ZNotice
        isOutlined
        icon={IconFace}
        title="هنوز پرتره‌ای نساخته‌اید"
        text="ابتدا در صفحه پرتره هوش مصنوعی یک تصویر بسازید."
        action={<NewPortraitButton label="ساخت اولین پرتره" onPressed={onOpenPortraits} />}
      />
    )
  }
  return (
    <div role="radiogroup" aria-label="انتخاب پرتره برای ویدیو" className="grid grid-cols-2 gap-2">
      {portraits.map(
        ({ output_url: url, background }, index) =>
          typeof url === 'string' && (
            <PortraitTile
              key={index}
              label={(typeof background === 'string' && background) || 'پرتره هوش مصنوعی'}
              imageUrl={mediaOrWebUrl(url, container.read(appEnvProvider).apiBaseUrl)}
              isSelected={url === chosen}
              onTap={() => form.change({ portraitUrl: url }, 'presenter_portrait_url')}
              testId={`video-portrait-${index}`}
            />
          ),
      )}
    </div>
  )
}

interface PortraitTileProps {
  label: string
  imageUrl: string | null
  isSelected: boolean
  onTap: () => void
  testId: string
}

function PortraitTile({ label, imageUrl, isSelected, ...pressable }: PortraitTileProps) {
  return (
    <ZPressable
      role="radio"
      aria-checked={isSelected}
      semanticLabel={label}
      className={cx('overflow-clip rounded-md border bg-card', isSelected && 'border-primary ring-1 ring-primary')}
      {...pressable}
    >
      <ZNetworkImage url={imageUrl} icon={IconPerson} placeholder="icon" className="aspect-4/5" />
      <span
        className={cx(
          'max-text-scale-150 grid min-h-12 place-items-center text-label-large transition-colors',
          isSelected ? 'bg-muted text-foreground' : 'bg-primary text-primary-foreground',
        )}
      >
        {isSelected ? 'انتخاب‌شده' : 'انتخاب'}
      </span>
    </ZPressable>
  )
}
