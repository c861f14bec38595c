import { ZButton } from '~/design_system/buttons/z_button'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZSliderRow } from '~/design_system/choices/z_slider_row'
import type { Navigator } from '~/platform/navigation/navigator'
import { useStore } from '~/platform/state/store'
import type { EngineCapabilities } from '~/zolvane_video_engine/engine_capabilities'
import { clipKeyframeTracks } from '~/zolvane_video_engine/project/animation_presets'
import { keyframeProperties, type Tracks, valueAt } from '~/zolvane_video_engine/project/keyframes'
import { clipLength, timelineStart } from '~/zolvane_video_engine/project/timeline'
import type { MainClip } from '~/zolvane_video_engine/project/video_project'
import IconPrevious from '~icons/ic/round-chevron-left'
import IconNext from '~icons/ic/round-chevron-right'
import IconSquare from '~icons/ic/round-crop-square'
import type { EditorController } from '../../../model/editor_controller'
import { editTracks } from '../../../model/edits/clip_edits'
import {
  freezeAt,
  hasKeyframeAt,
  keyframeLocalTime,
  keyframeTimes,
  movementPoints,
  NEAR_TIME,
  setValueAt,
  toggleKeyframeAt,
} from '../../../model/keyframe_edits'
import { clipById } from '../../../model/lookups'
import { faClock, faDecimal } from '../../../model/number_texts'
import { EditorStatus } from '../kit/sheet_parts'
import { showToolSheet } from '../kit/tool_sheet'
import { TrackEditor } from './track_editor'
import { propertyControls, ValueSlider } from './value_slider'

/** Moves the playhead and the preview to a time of the whole video. */
type Seek = (seconds: number) => void

export async function showKeyframeSheet(
  nav: Navigator,
  editor: EditorController,
  id: string,
  capabilities: EngineCapabilities,
  onSeek: Seek,
) {
  if (!capabilities.features.has('keyframes') || !clipById(editor.doc, id)) return
  await showToolSheet(nav, editor, {
    title: 'نقطه‌های حرکت',
    subtitle: 'مقدار را در این لحظه تنظیم کن؛ بین نقطه‌ها حرکت ساخته می‌شود',
    select: doc => clipById(doc, id),
    build: clip => <Keyframes editor={editor} clip={clip} onSeek={onSeek} />,
  })
}

function Keyframes({ editor, clip, onSeek }: { editor: EditorController; clip: MainClip; onSeek: Seek }) {
  const { clips } = editor.doc.project
  const index = clips.findIndex(({ id }) => id === clip.id)
  const time = keyframeLocalTime(clips, index, useStore(editor.playhead).seconds)
  const [tracks, length] = [clipKeyframeTracks(clip), clipLength(clip)]
  const pointCount = movementPoints(tracks)
  const seek = (to: number) => onSeek(timelineStart(clips, index) + to)

  function apply(edit: (tracks: Tracks) => Tracks) {
    editor.settle()
    editor.apply(editTracks(editor.doc, clip.id, edit))
  }

  return (
    <>
      <EditorStatus>{`${faDecimal(pointCount)} نقطهٔ حرکت`}</EditorStatus>
      <PointRow
        times={keyframeTimes(tracks).filter(t => t >= 0 && t <= length)}
        time={time}
        isOnPoint={hasKeyframeAt(tracks, time)}
        onSeek={seek}
        onToggle={() => apply(present => toggleKeyframeAt(present, time))}
      />
      <ZSliderRow
        label="زمان کلیپ"
        valueText={faClock(time)}
        value={time}
        min={0}
        max={length}
        enabled={length > 0}
        onChanged={seek}
        onChangeEnd={seek}
      />
      {keyframeProperties.map(property => (
        <ValueSlider
          key={property}
          editor={editor}
          property={property}
          label={propertyControls[property].label}
          value={valueAt(tracks[property], property, time)}
          edit={(doc, value) => editTracks(doc, clip.id, present => setValueAt(present, property, time, value))}
        />
      ))}
      <div className="mt-2 flex flex-wrap gap-x-2 *:grow">
        <ZButton
          label="حذف همهٔ نقطه‌ها"
          variant="outline"
          onPressed={pointCount > 0 ? () => apply(present => freezeAt(present, time)) : null}
        />
        <ZButton
          label="بازنشانی کامل"
          variant="outline"
          onPressed={keyframeProperties.some(property => tracks[property]?.length) ? () => apply(() => ({})) : null}
        />
      </div>
      <TrackEditor editor={editor} clip={clip} time={time} apply={apply} />
      <p className="mt-2 text-body-small">
        حذف همهٔ نقطه‌ها، تصویر همین لحظه را ثابت نگه می‌دارد. بازنشانی کامل، حرکت و تغییر اندازه را پاک می‌کند.
      </p>
    </>
  )
}

interface PointRowProps {
  times: number[]
  time: number
  isOnPoint: boolean
  onSeek: Seek
  onToggle: () => void
}

function PointRow({ times, time, isOnPoint, onSeek, onToggle }: PointRowProps) {
  const seekTo = (point: number | undefined) => (point === undefined ? null : () => onSeek(point))
  return (
    <div className="flex items-center">
      <ZIconButton
        icon={IconPrevious}
        tooltip="نقطهٔ قبل"
        onPressed={seekTo(times.findLast(t => t < time - NEAR_TIME))}
      />
      <ZButton
        label={isOnPoint ? 'حذف نقطه از این لحظه' : 'افزودن نقطه در این لحظه'}
        variant={isOnPoint ? 'secondary' : 'outline'}
        icon={IconSquare}
        iconClassName="rotate-45"
        wrap
        onPressed={onToggle}
        className="flex-1"
      />
      <ZIconButton icon={IconNext} tooltip="نقطهٔ بعد" onPressed={seekTo(times.find(t => t > time + NEAR_TIME))} />
    </div>
  )
}
