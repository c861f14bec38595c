import type { MaybeEntitlements } from '~/core/plan/entitlements'
import { featureLockMessage, writeLockMessage } from '~/core/plan/plan_access'

export type LeadsTab = 'inbox' | 'rules' | 'broadcast' | 'funnel'

/** Why the plan keeps the tab closed, if it does. */
export function tabLock(entitlements: MaybeEntitlements, tab: LeadsTab): string | null {
  const inboxLock = tab === 'funnel' ? null : featureLockMessage(entitlements, 'inboxAccess')
  return featureLockMessage(entitlements, 'leadsAccess') ?? inboxLock
}

interface AskedEntitlements {
  readonly value?: MaybeEntitlements
  readonly error?: unknown
  readonly isLoading: boolean
}

/** Why nothing may be saved from the tab at this moment, if so. */
export function saveLock({ value, error, isLoading }: AskedEntitlements, tab: LeadsTab): string | null {
  if (isLoading || error !== undefined) return 'دسترسی هنوز تأیید نشده است.'
  return tabLock(value, tab) ?? writeLockMessage(value)
}
