import { useContainer, useProvider } from '~/platform/providers/react'
import { supportTicketsProvider } from '../data/support_tickets_api'

export function useTickets() {
  const container = useContainer()
  const { value: tickets, error, isLoading } = useProvider(supportTicketsProvider)
  /** Never fails: a failure stands in `error`. */
  const refresh = () => container.refresh(supportTicketsProvider).catch(() => {})
  return { tickets, error, isLoading, refresh }
}
