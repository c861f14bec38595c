import type { ReactNode } from 'react'
import { ZCard } from '~/design_system/content/z_card'
import type { ZIcon } from '~/design_system/z_icon'
import IconError from '~icons/ic/round-error-outline'
import type { ComposerMedia } from './composer_media'
import type { ComposerState } from './composer_state'
import type { PostComposer } from './post_composer'

export interface StepProps {
  composer: PostComposer
  media: ComposerMedia
  state: ComposerState
  /** True if the post is not locked, and neither a save nor the AI workbench is at work. */
  isEditable: boolean
}

interface ComposeSectionProps {
  title: string
  icon: ZIcon
  subtitle: string
  children: ReactNode
}

export function ComposeSection({ title, icon: Icon, subtitle, children }: ComposeSectionProps) {
  return (
    <ZCard>
      <div className="flex items-center gap-3">
        <span className="grid size-9 shrink-0 place-items-center rounded-md bg-accent text-accent-foreground">
          <Icon />
        </span>
        <h2 className="text-title-medium">{title}</h2>
      </div>
      <p className="mt-2 text-body-small">{subtitle}</p>
      <div className="mt-4 flex flex-col gap-4">{children}</div>
    </ZCard>
  )
}

export function FieldProblem({ message }: { message: string | null | undefined }) {
  if (!message) return null
  return (
    <p role="alert" className="flex gap-1 text-body-small text-destructive">
      <IconError className="h-lh w-3.75" />
      {message}
    </p>
  )
}

/** Two columns, or one if two would be narrower than 120 px at the phone's text size. */
export function TwoColumnGrid({ children }: { children: ReactNode }) {
  return (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,max(7.5rem,34%)),1fr))] gap-3">{children}</div>
  )
}
