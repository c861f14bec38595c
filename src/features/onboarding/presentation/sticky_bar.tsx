import { ZButton } from '~/design_system/buttons/z_button'
import { ZFormBottomBar } from '~/design_system/page/z_form_page_scaffold'
import { useNavigator } from '~/platform/navigation/page'
import IconBack from '~icons/ic/round-arrow-back'
import IconForward from '~icons/ic/round-arrow-forward'
import { stepAt } from '../domain/wizard_steps'
import type { StepProps } from './steps/step_props'
import { isBusy } from './wizard_state'

export function StickyBar({ wizard, state }: StepProps) {
  const nav = useNavigator()
  const isLast = stepAt(state.step).id === 'publish'
  return (
    <ZFormBottomBar>
      <div className="flex items-center gap-2">
        {state.step > 0 && (
          <ZButton
            label="قبلی"
            variant="outline"
            icon={IconBack}
            onPressed={isBusy(state) ? null : wizard.previous}
            className="shrink-0"
          />
        )}
        {(!isLast || state.profile.isPublished) && (
          <ZButton
            label={isLast ? 'پایان و رفتن به داشبورد' : 'ذخیره و ادامه'}
            trailingIcon={IconForward}
            wrap
            loading={isBusy(state)}
            onPressed={isLast ? () => nav.go('/') : wizard.next}
            className="flex-1"
          />
        )}
      </div>
    </ZFormBottomBar>
  )
}
