import { entitlementsProvider, featureOf } from '~/core/plan/entitlements'
import { provider } from '~/platform/providers/container'
import { type ContactsPage, contactsControllerProvider, isGranted } from '../../data/contacts_controller'

/** Whether the plan includes the contacts. While the plan loads again, its old value counts. */
export const isCrmAllowedProvider = provider(ref => {
  const { value, error } = ref.watch(entitlementsProvider)
  return error === undefined && isGranted(value, 'crm')
})

export type ContactsView =
  | { status: 'loading' }
  | { status: 'planFailed' | 'failed'; error: unknown }
  | { status: 'locked'; reason: string | null }
  /** `error` is set if the list could not be loaded again. `page` is then the older list. */
  | { status: 'loaded'; page: ContactsPage; error: unknown }

export const contactsViewProvider = provider((ref): ContactsView => {
  const plan = ref.watch(entitlementsProvider)
  const list = ref.watch(contactsControllerProvider)
  if (plan.error !== undefined && !plan.isLoading) return { status: 'planFailed', error: plan.error }
  const isAllowed = isGranted(plan.value, 'crm')
  // The cards stay while they load again.
  if (isAllowed && list.value) return { status: 'loaded', page: list.value, error: list.error }
  if (plan.isLoading || list.isLoading) return { status: 'loading' }
  return isAllowed
    ? { status: 'failed', error: list.error }
    : { status: 'locked', reason: featureOf(plan.value, 'crm')?.reason ?? null }
})
