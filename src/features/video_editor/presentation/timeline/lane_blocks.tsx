import { memo } from 'react'
import { directionOf } from '~/core/utils/bidi'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import type { EditorController } from '../../model/editor_controller'
import { type EditorSelection, isSameSelection } from '../../model/selection'
import { EdgeHandles } from './edge_handles'
import type { LaneKind, Lanes, PlacedBlock } from './lanes'
import type { WaveformCache } from './media_caches'
import { Waveform } from './waveform'

const ROW_PX = 48
const MIN_LABELLED_PX = 36

const TONES: Record<LaneKind, string> = {
  pip: 'border-gray-700 bg-gray-700/78 aria-pressed:bg-gray-700',
  text: 'border-brand-700 bg-brand-700/78 aria-pressed:bg-brand-700',
  overlay: 'border-warning-700 bg-warning-700/78 aria-pressed:bg-warning-700',
  audio: 'border-success-700 bg-success-700/78 aria-pressed:bg-success-700',
  mute: 'border-danger-700 bg-danger-700/78 aria-pressed:bg-danger-700',
}

interface SharedProps {
  controller: EditorController
  waveforms: WaveformCache
  zoom: number
  editable: boolean
}

export const LaneBlocks = memo(function LaneBlocks({
  lanes,
  selection,
  ...shared
}: SharedProps & { lanes: Lanes; selection: EditorSelection }) {
  const selected = lanes.blocks.find(block => isSameSelection(block, selection))
  return (
    <div className="relative" style={{ height: lanes.rowCount * ROW_PX }}>
      {lanes.blocks.map(block => (
        <LaneBlock key={`${block.kind} ${block.id}`} block={block} isSelected={block === selected} {...shared} />
      ))}
      {selected && <EdgeHandles of="block" {...placeOf(selected, shared.zoom)} zoom={shared.zoom} />}
    </div>
  )
})

function placeOf({ start, end, row }: PlacedBlock, zoom: number) {
  return { left: start * zoom, width: Math.max(8, (end - start) * zoom), top: row * ROW_PX }
}

function LaneBlock(props: SharedProps & { block: PlacedBlock; isSelected: boolean }) {
  const { block, isSelected, controller, waveforms, zoom, editable } = props
  const { kind, id, label, sound } = block
  const place = placeOf(block, zoom)
  return (
    <ZPressable
      semanticLabel={label}
      aria-pressed={isSelected}
      data-grip={isSelected ? 'body' : undefined}
      onTap={editable ? () => controller.select({ kind, id }) : null}
      haptic="none"
      pressedScale={1}
      style={place}
      className={cx(
        'absolute mt-1 h-10 overflow-clip rounded-sm border transition-colors duration-fast',
        'aria-pressed:border-[2.5px] aria-pressed:border-ring',
        TONES[kind],
      )}
    >
      {sound && <Waveform waveforms={waveforms} width={place.width} {...sound} />}
      {place.width >= MIN_LABELLED_PX && <BlockLabel icon={block.icon} label={label} isSound={Boolean(sound)} />}
    </ZPressable>
  )
}

const BlockLabel = memo(function BlockLabel({
  icon: Icon,
  label,
  isSound,
}: Pick<PlacedBlock, 'icon' | 'label'> & { isSound: boolean }) {
  return (
    <span className="relative flex items-center gap-1 px-2 text-gray-0">
      <Icon className="size-4 shrink-0" />
      <span dir={directionOf(label)} className={cx('truncate text-label-medium', isSound && 'tabular-nums')}>
        {label}
      </span>
    </span>
  )
})
