import { useContainer, useProvider } from '~/platform/providers/react'
import { supportTicketsProvider } from '../data/support_tickets_api'

export function useTickets() {
  const container = useContainer()
  const { value: tickets, error, isLoading } = useProvider(supportTicketsProvider)
  const refresh = () => container.reload(supportTicketsProvider)
  return { tickets, error, isLoading, refresh }
}
