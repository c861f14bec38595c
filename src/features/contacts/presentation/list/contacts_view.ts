import { entitlementsProvider, featureOf } from '~/core/plan/entitlements'
import { provider } from '~/platform/providers/container'
import { type ContactsPage, contactsControllerProvider, isGranted } from '../../data/contacts_controller'

/** While the entitlements load again, the earlier ones count. */
export const isCrmAllowedProvider = provider(ref => {
  const { value, error } = ref.watch(entitlementsProvider)
  return error === undefined && isGranted(value, 'crm')
})

export type ContactsView =
  | { status: 'loading' }
  | { status: 'planFailed' | 'failed'; error: unknown }
  | { status: 'locked'; reason: string | null }
  | { status: 'loaded'; page: ContactsPage }

export const contactsViewProvider = provider((ref): ContactsView => {
  const plan = ref.watch(entitlementsProvider)
  const list = ref.watch(contactsControllerProvider)
  if (plan.isLoading) return { status: 'loading' }
  if (plan.error !== undefined) return { status: 'planFailed', error: plan.error }
  if (list.isLoading) return { status: 'loading' }
  if (!isGranted(plan.value, 'crm')) return { status: 'locked', reason: featureOf(plan.value, 'crm')?.reason ?? null }
  if (list.error !== undefined || !list.value) return { status: 'failed', error: list.error }
  return { status: 'loaded', page: list.value }
})
