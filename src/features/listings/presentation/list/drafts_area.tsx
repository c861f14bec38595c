import { useState } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { ZListTile } from '~/design_system/content/z_list_tile'
import { cx } from '~/design_system/cx'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconDelete from '~icons/ic/round-delete-outline'
import IconEditNote from '~icons/ic/round-edit-note'
import IconArrow from '~icons/ic/round-keyboard-arrow-down'
import type { ListingDraft } from '../../domain/listing_models'
import { listingDraftsProvider } from './listings_providers'
import { useConfirmDeletion, useListingsController } from './use_listings'

export function DraftsArea({ isWritable }: { isWritable: boolean }) {
  const controller = useListingsController()
  const confirm = useConfirmDeletion()
  const nav = useNavigator()
  const [isExpanded, setExpanded] = useState(false)
  const { value: drafts, isLoading, error } = useProvider(listingDraftsProvider)
  const failure = { title: 'پیش‌نویس‌ها دریافت نشد', error, onRetry: controller.load }

  async function remove(id: string) {
    if (await confirm('حذف فایل', 'این پیش‌نویس حذف شود؟')) await controller.delete('draft', id)
  }
  if (!drafts) return error !== undefined && !isLoading ? <ZErrorState {...failure} /> : LOADING
  return (
    <div className="mb-2 grid grid-cols-1 gap-2 empty:hidden">
      {error !== undefined && <ZRetryNotice {...failure} isLoading={isLoading} />}
      {drafts.length > 0 && (
        <ZCard padding="p-0">
          <DraftsHeader
            title={`پیش‌نویس‌ها (${toPersianDigits(drafts.length)})`}
            isExpanded={isExpanded}
            onTap={() => setExpanded(!isExpanded)}
          />
          <ZCollapse open={isExpanded}>
            {drafts.map(draft => (
              <div key={draft.id} className="flex items-center border-t pe-0.5">
                <ZListTile
                  title={titleOf(draft) || 'پیش‌نویس بدون عنوان'}
                  showChevron={false}
                  onTap={() => nav.push(`/listings/drafts/${encodeURIComponent(draft.id)}`)}
                  className="min-h-13 min-w-0 flex-1 pe-2"
                />
                <ZIconButton
                  icon={IconDelete}
                  tooltip="حذف پیش‌نویس"
                  aria-description={titleOf(draft)}
                  onPressed={isWritable ? () => remove(draft.id) : null}
                  className="text-destructive"
                />
              </div>
            ))}
          </ZCollapse>
        </ZCard>
      )}
    </div>
  )
}

const LOADING = (
  <ZSkeleton className="mb-2">
    <ZCard padding="p-0">
      <DraftsHeader title="پیش‌نویس‌ها" isExpanded={false} />
    </ZCard>
  </ZSkeleton>
)

function DraftsHeader({ title, isExpanded, onTap }: { title: string; isExpanded: boolean; onTap?: () => void }) {
  return (
    <ZPressable
      onTap={onTap}
      pressedScale={1}
      aria-expanded={isExpanded}
      className="flex min-h-13 w-full items-center gap-2 rounded-lg px-4 -outline-offset-2"
    >
      <IconEditNote className="size-6 text-primary" />
      <span className="flex-1 text-title-small">{title}</span>
      <IconArrow className={cx('text-muted-foreground transition-[rotate]', isExpanded && 'rotate-180')} />
    </ZPressable>
  )
}

function titleOf({ form: { title } }: ListingDraft): string {
  return typeof title === 'string' ? title : ''
}
