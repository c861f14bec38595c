import { type Exchange, Switcher } from '~/design_system/motion/switcher'
import { ZSidewaysRow } from '~/design_system/page/z_sideways_row'
import { curve, ZMotion } from '~/design_system/theme/z_motion'
import { useStore } from '~/platform/state/store'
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
        <ZSidewaysRow className="-me-1 min-w-0 flex-1" arrowClassName="pt-2.5">
          {tools.filter(({ id }) => id !== 'delete').map(button)}
        </ZSidewaysRow>
      </div>
    </Switcher>
  )
}
