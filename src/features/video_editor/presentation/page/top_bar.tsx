import type { ReactNode } from 'react'
import { ZBackButton } from '~/design_system/buttons/z_back_button'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import { speak } from '~/platform/device/speech'
import { useStore } from '~/platform/state/store'
import IconCloudUpload from '~icons/ic/round-cloud-upload'
import IconShare from '~icons/ic/round-ios-share'
import IconMore from '~icons/ic/round-more-vert'
import IconRedo from '~icons/ic/round-redo'
import IconUndo from '~icons/ic/round-undo'
import { hasWork } from '../../model/editor_doc'
import type { EditorSession } from '../session/editor_session'
import { isEnabled } from '../session/session_state'
import { useIsBesideSheet } from '../stage/covering_sheets'
import { showProjectOptions } from './project_dialogs'

export function TopBar({ children }: { children?: ReactNode }) {
  return (
    <div className="max-text-scale-130 flex h-14 shrink-0 items-center ps-1 pe-3">
      <div inert={useIsBesideSheet()}>
        <ZBackButton />
      </div>
      <div className="flex-1" />
      {children}
    </div>
  )
}

export function ProjectActions({ session }: { session: EditorSession }) {
  const { editor } = session
  const canAct = useStore(session, isEnabled)
  const isBuilt = useStore(session.exporter, state => state.exported !== null)
  const { canUndo, canRedo, canExport } = useStore(editor, ({ canUndo, canRedo, doc }) => ({
    canUndo,
    canRedo,
    canExport: hasWork(doc),
  }))
  const when = (isPossible: boolean, action: () => unknown) => (canAct && isPossible ? action : null)

  function undo() {
    editor.undo()
    speak('آخرین تغییر برگردانده شد.')
  }
  function redo() {
    editor.redo()
    speak('تغییر دوباره انجام شد.')
  }
  return (
    <>
      <ZIconButton icon={IconUndo} tooltip="برگرداندن" onPressed={when(canUndo, undo)} />
      <ZIconButton icon={IconRedo} tooltip="دوباره انجام دادن" onPressed={when(canRedo, redo)} />
      <div inert={useIsBesideSheet()} className="flex min-w-0 items-center">
        <ZIconButton
          icon={IconMore}
          tooltip="گزینه‌های پروژه"
          onPressed={when(true, () => showProjectOptions(session))}
        />
        <ZShrinkToFit>
          <ZButton
            label={isBuilt ? 'بارگذاری دوباره' : 'خروجی'}
            icon={isBuilt ? IconCloudUpload : IconShare}
            size="sm"
            onPressed={when(canExport, session.exporter.start)}
          />
        </ZShrinkToFit>
      </div>
    </>
  )
}
