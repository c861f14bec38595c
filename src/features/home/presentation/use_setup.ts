import { onboardingProvider } from '~/core/account/onboarding_provider'
import { appEnvProvider } from '~/core/config/app_env'
import { useProvider } from '~/platform/providers/react'
import { countDone, nextSetupAction } from '../domain/first_run'
import type { OverviewBundle } from '../domain/overview_data'

export type Setup = ReturnType<typeof useSetup>

/** What the account's setup changes on the page. An agent without activity gets a next step in place of zeros. */
export function useSetup(bundle: OverviewBundle | undefined) {
  const { value, error } = useProvider(onboardingProvider)
  const { panelUrl } = useProvider(appEnvProvider)
  const steps = value?.steps ?? []
  const isFirstRun = bundle?.hasActivity === false
  const action = isFirstRun ? nextSetupAction(steps, panelUrl) : null
  const awaitsAction = isFirstRun && value === undefined && error === undefined
  const hasFigures = action === null && !awaitsAction
  return { action, hasFigures, openSteps: hasFigures && countDone(steps) < steps.length ? steps : null }
}
