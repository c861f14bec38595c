import type { Shell } from '~/platform/navigation/view'
import { onDemand } from '~/platform/on_demand'
import { PageFrame, PageLoading } from '../page_frame'

const load = () => import('./app_shell').then(m => m.AppShell)
const AppShell = onDemand(load, PageLoading)

/** Fetches the shell ahead of its use. Should that fail, showing it tries again and says so. */
export const prepareShell = (): Promise<unknown> => load().catch(() => {})

/** The sign-in page needs neither the tab bar nor what watches over a session, so their code comes later. */
export const ShellOnDemand: Shell = props => (
  <PageFrame>
    <AppShell {...props} />
  </PageFrame>
)
