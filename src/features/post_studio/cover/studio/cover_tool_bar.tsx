import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import { cx } from '~/design_system/cx'
import { useStore } from '~/platform/state/store'
import IconEdit from '~icons/ic/outline-edit'
import IconImage from '~icons/ic/outline-image'
import IconCrop from '~icons/ic/round-crop'
import IconMore from '~icons/ic/round-more-horiz'
import IconTitle from '~icons/ic/round-title'
import type { StudioProps } from './cover_controller'

export function CoverToolBar({ studio }: StudioProps) {
  const openPanel = useStore(studio, state => state.panel)
  const tools = [
    { panel: 'background', label: studio.state.mode === 'video' ? 'منبع تصویر' : 'پس‌زمینه', Icon: IconImage },
    { panel: 'size', label: 'اندازه', Icon: IconCrop },
    { panel: 'text', label: 'متن', Icon: IconTitle },
    { panel: 'pen', label: 'قلم', Icon: IconEdit },
    { panel: 'more', label: 'بیشتر', Icon: IconMore },
  ] as const
  return (
    <fieldset
      aria-label="ابزارهای کاور"
      className="max-text-scale-130 grid min-w-0 shrink-0 grid-cols-5 border-t bg-card px-1 pt-1 pb-safe-1"
    >
      {tools.map(({ panel, label, Icon }) => (
        <ZPressable
          key={panel}
          onTap={() => studio.openPanel(panel)}
          aria-pressed={panel === openPanel}
          testId={`cover-tool-${panel}`}
          className={cx(
            'flex min-h-14 flex-col items-center justify-center gap-1 rounded-md px-1 -outline-offset-2 transition-colors duration-fast',
            panel === openPanel ? 'bg-surface-brand text-primary' : 'text-muted-foreground',
          )}
        >
          <Icon className="size-5.5" />
          <ZShrinkToFit
            align="center"
            className={cx('text-current text-label-medium', panel === openPanel && 'font-bold')}
          >
            {label}
          </ZShrinkToFit>
        </ZPressable>
      ))}
    </fieldset>
  )
}
