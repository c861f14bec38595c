import { useRef } from 'react'
import { ZSpinner } from '~/design_system/states/z_spinner'
import type { PreviewController } from '~/zolvane_video_engine/preview/preview_controller'
import { VideoPreview } from '~/zolvane_video_engine/preview/video_preview'
import IconMovie from '~icons/ic/round-movie'
import type { EditorController } from '../../model/editor_controller'
import { useClearOfSheets } from './covering_sheets'
import { LayerHandles } from './layer_handles'

interface PreviewStageProps {
  controller: EditorController
  preview: PreviewController | null
  /** The frame's width over its height. */
  aspect: number
  busy: boolean
  editable: boolean
}

/** The frame, as large as fits into the parent. */
export function PreviewStage({ controller, preview, aspect, busy, editable }: PreviewStageProps) {
  const stage = useRef<HTMLDivElement>(null)
  useClearOfSheets(stage, aspect)
  return (
    <div
      ref={stage}
      className="grid size-full origin-top place-items-center transition-[scale] duration-medium [container-type:size]"
    >
      <div className="relative" style={{ width: `min(100cqw, 100cqh * ${aspect})`, aspectRatio: aspect }}>
        <div className="absolute inset-0 flex items-center justify-center overflow-clip rounded-sm bg-gray-950">
          {preview ? <VideoPreview preview={preview} /> : <IconMovie className="size-10 text-gray-500" />}
        </div>
        {busy && (
          <ZSpinner
            strokeWidth={2}
            color="text-gray-0"
            semanticLabel="در حال آماده‌سازی پیش‌نمایش"
            className="absolute end-2 top-2"
          />
        )}
        <LayerHandles controller={controller} aspect={aspect} editable={editable} />
      </div>
    </div>
  )
}
