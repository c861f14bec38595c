import { recordingClock } from '~/core/utils/recording_clock'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { useLayerTitle } from '~/design_system/overlays/modal_layer'
import { ZDialogSurface } from '~/design_system/overlays/z_dialog'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useVideoPlayer, type VideoState } from '~/platform/media/video_player'
import { usePage } from '~/platform/navigation/page'
import IconPause from '~icons/ic/round-pause'
import IconPlay from '~icons/ic/round-play-arrow'

/** The content of a dialog that plays the video at a full address. */
export function ListingVideoPreview({ url }: { url: string }) {
  const { dismiss } = usePage()
  const [player, video] = useVideoPlayer(url)
  return (
    <ZDialogSurface>
      <div className="px-4 pt-5 pb-2">
        <h2 id={useLayerTitle()} className="mb-4 text-title-large">
          پیش‌نمایش ویدیو
        </h2>
        {/* biome-ignore lint/a11y/useMediaCaption: an agent's own video comes without captions. */}
        <video
          ref={player.attach}
          hidden={video.status !== 'ready'}
          style={{ aspectRatio: video.aspectRatio }}
          className="max-h-[45dvh] w-full rounded-md bg-surface-strong"
        />
        {video.status === 'loading' && (
          <ZSkeleton>
            <div className="h-45 rounded-md bg-muted" />
          </ZSkeleton>
        )}
        {video.status === 'failed' && <ZErrorState title="ویدیو پخش نشد" error={video.error} onRetry={player.reload} />}
        {video.status === 'ready' && (
          <div className="grid grid-cols-1 justify-items-center">
            <SeekBar video={video} onSeek={player.seek} />
            <ZIconButton
              icon={video.isPlaying ? IconPause : IconPlay}
              tooltip={video.isPlaying ? 'توقف' : 'پخش'}
              variant="accent"
              iconClassName="size-6"
              onPressed={player.toggle}
            />
          </div>
        )}
        <div className="text-end">
          <ZButton label="بستن" variant="ghost" onPressed={dismiss} />
        </div>
      </div>
    </ZDialogSurface>
  )
}

/** Runs left to right, as time does in every player. An unseen slider lies over the drawn bar and takes the finger. */
function SeekBar({ video, onSeek }: { video: VideoState; onSeek: (positionMs: number) => void }) {
  const { positionMs, bufferedMs, durationMs } = video
  const upTo = (timeMs: number) => ({ width: `${(100 * timeMs) / durationMs || 0}%` })
  return (
    <div
      dir="ltr"
      className="relative flex h-10 w-full items-center rounded-xs outline-ring has-focus-visible:outline-2"
    >
      <div className="relative h-1.5 w-full overflow-clip rounded-full bg-primary/15">
        <div style={upTo(bufferedMs)} className="absolute inset-y-0 bg-primary/35" />
        <div style={upTo(positionMs)} className="absolute inset-y-0 bg-primary" />
      </div>
      <input
        type="range"
        aria-label="زمان ویدیو"
        aria-valuetext={recordingClock(positionMs)}
        max={durationMs}
        step="any"
        value={positionMs}
        onChange={event => onSeek(event.currentTarget.valueAsNumber)}
        className="absolute inset-0 size-full cursor-pointer opacity-0"
      />
    </div>
  )
}
