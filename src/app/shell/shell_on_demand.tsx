import { ZPageLoading } from '~/design_system/page/z_page_loading'
import type { Shell } from '~/platform/navigation/view'
import { onDemand } from '~/platform/on_demand'
import { PageFrame } from '../page_frame'

const AppShell = onDemand(() => import('./app_shell').then(m => m.AppShell), ZPageLoading)

export const prepareShell = AppShell.prepare

/** The app shell, fetched on demand: the sign-in page needs neither the tab bar nor what watches over a session. */
export const ShellOnDemand: Shell = props => (
  <PageFrame>
    <AppShell {...props} />
  </PageFrame>
)
