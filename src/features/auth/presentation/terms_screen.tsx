import { ZKeyLoader } from '~/design_system/brand/z_key_loader'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { onDemand } from '~/platform/on_demand'
import { useContainer, useProvider } from '~/platform/providers/react'
import { termsStatusProvider } from './terms_controller'

const MIDDLE = 'scroller grid h-full items-center px-4 pb-safe-0'

const Waiting = () => (
  <div className={MIDDLE}>
    <ZKeyLoader size={112} message="زولِوان برای انتخابی که با آن زندگی می‌کنید" />
  </div>
)

// Every start passes through this page, but only a new account reads the long text.
const TermsForm = onDemand(() => import('./terms_form').then(m => m.TermsForm), Waiting)

/** This page never navigates: the route guard leaves it when the status turns to "accepted". */
export function TermsScreen() {
  const terms = useContainer().read(termsStatusProvider.notifier)
  const view = useProvider(termsStatusProvider, status =>
    status === 'required' || status === 'error' ? status : 'waiting',
  )
  return (
    <main className="h-full bg-surface-subtle pt-safe-0">
      <ZCrossFade contentKey={view} className="h-full">
        {view === 'required' ? (
          <TermsForm accept={() => terms.accept()} />
        ) : view === 'waiting' ? (
          <Waiting />
        ) : (
          <div className={MIDDLE}>
            <ZErrorState
              title="بررسی قوانین انجام نشد"
              error="بررسی قوانین انجام نشد. دوباره تلاش کنید."
              onRetry={() => terms.load()}
            />
          </div>
        )}
      </ZCrossFade>
    </main>
  )
}
