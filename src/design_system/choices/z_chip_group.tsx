import type { ReactNode } from 'react'

interface ZChipGroupProps {
  title: string
  /** A text under the chips. */
  hint?: string | undefined
  children: ReactNode
}

/** Chips that answer one question, wrapping under its title. */
export function ZChipGroup({ title, hint, children }: ZChipGroupProps) {
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1 text-title-small">{title}</legend>
      <div className="flex flex-wrap gap-x-2">{children}</div>
      {hint && <p className="text-body-small">{hint}</p>}
    </fieldset>
  )
}
