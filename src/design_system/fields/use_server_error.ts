import { useSyncExternalStore } from 'react'
import type { FieldErrors } from '~/core/network/field_errors'

/** The server's message for a field that is no text field: that one shows its own. */
export function useServerError(errors: FieldErrors, field: string): string | null {
  return useSyncExternalStore(errors.subscribe, () => errors.get(field))
}
