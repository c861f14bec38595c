export type BadgeTone = 'neutral' | 'brand' | 'info' | 'success' | 'warning' | 'danger'

/** How a status value is shown. */
export interface StatusMeta {
  readonly label: string
  readonly tone: BadgeTone
}
