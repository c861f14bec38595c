import { ZBadge } from '~/design_system/content/z_badge'

/** The background and foreground classes of a tinted box: those of a badge in the same tone. */
export const billingTone = ZBadge.colors
