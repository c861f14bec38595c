import type { ComponentType, SVGProps } from 'react'

/** An icon as `~icons/ic/…` gives it. Components take the icon itself and choose its size and colour. */
export type ZIcon = ComponentType<SVGProps<SVGSVGElement>>
