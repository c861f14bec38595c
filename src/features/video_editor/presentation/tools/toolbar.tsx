import { type ReactNode, useRef } from 'react'
import { cx } from '~/design_system/cx'
import { type Exchange, Switcher } from '~/design_system/motion/switcher'
import { useHiddenEnds } from '~/design_system/page/sideways_scroll'
import { curve, ZMotion } from '~/design_system/theme/z_motion'
import { useStore } from '~/platform/state/store'
import IconChevron from '~icons/ic/round-chevron-right'
import IconDown from '~icons/ic/round-keyboard-arrow-down'
import { type EditorTool, toolsFor } from '../../model/editor_tools'
import { noSelection } from '../../model/selection'
import type { EditorSession } from '../session/editor_session'
import { isEnabled } from '../session/session_state'
import { EditorToolButton } from '../sheets/kit/editor_tool_button'
import { runTool } from './run_tool'

const rise: Exchange = (incoming, outgoing) => {
  const frames = { opacity: [0, 1], translate: ['0 25%', '0'] }
  const timing = { duration: ZMotion.mediumMs, easing: curve('standard') }
  incoming.animate(frames, timing)
  return outgoing.animate({ opacity: [1, 0] }, { ...timing, fill: 'forwards' })
}

export function Toolbar({ session }: { session: EditorSession }) {
  const { editor } = session
  const canAct = useStore(session, isEnabled)
  const selection = useStore(editor, state => state.selection)
  const tools = useStore(editor, state => toolsFor(state.selection, state.doc, session.state.capabilities))
  const button = (tool: EditorTool) => (
    <EditorToolButton
      key={tool.id}
      label={tool.label}
      icon={tool.icon}
      destructive={tool.id === 'delete'}
      testId={`tool-${tool.kind}-${tool.id}`}
      onTap={canAct ? () => runTool(session, tool) : null}
    />
  )
  return (
    <Switcher
      contentKey={`${selection.kind}:${selection.id}`}
      exchange={rise}
      className="shrink-0 overflow-clip border-t bg-card pb-safe-0"
    >
      {/* As high as a label of two lines, so that the stage keeps its size from one selection to the next. */}
      <div className="flex min-h-18.5 px-1">
        {selection.kind !== 'none' && (
          <>
            <EditorToolButton label="بستن" icon={IconDown} onTap={() => editor.select(noSelection)} />
            {tools.filter(({ id }) => id === 'delete').map(button)}
            <div className="mx-1 my-3 border-s" />
          </>
        )}
        <ToolRow>{tools.filter(({ id }) => id !== 'delete').map(button)}</ToolRow>
      </div>
    </Switcher>
  )
}

/** An arrow tells of further tools: on many phones a whole number of them fills the row. */
function ToolRow({ children }: { children: ReactNode }) {
  const scroller = useRef<HTMLDivElement>(null)
  const hidden = useHiddenEnds(scroller)
  return (
    <div className="relative -me-1 min-w-0 flex-1">
      <div ref={scroller} className="sideways h-full">
        <div className="flex h-full w-max">{children}</div>
      </div>
      <span
        className={cx(
          'pointer-events-none absolute inset-y-0 end-0 flex w-7 justify-end pt-2.5 transition-opacity duration-fade',
          'bg-linear-to-l from-card to-transparent rtl:bg-linear-to-r',
          !hidden.end && 'opacity-0',
        )}
      >
        <IconChevron className="size-5 text-muted-foreground" />
      </span>
    </div>
  )
}
