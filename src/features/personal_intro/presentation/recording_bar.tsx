import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import IconStop from '~icons/ic/round-stop'
import type { IntroRecorder } from './intro_recorder'
import type { IntroState } from './intro_state'

export function RecordingBar({ recorder, state }: { recorder: IntroRecorder; state: IntroState }) {
  return (
    <footer className="grid shrink-0 grid-cols-2 gap-x-2 gap-y-1 border-border border-t bg-card px-4 pt-2 pb-safe-3">
      <p role="timer" className="col-span-2 flex items-center justify-center gap-2 text-title-small tabular-nums">
        <span className="size-2.5 rounded-full bg-destructive motion-safe:animate-pulse" />
        {`${toPersianDigits(state.elapsedSeconds)} از ۴۵ ثانیه`}
      </p>
      <ZButton
        label={state.isPrompterRunning ? 'توقف متن' : 'ادامه متن'}
        variant="outline"
        onPressed={recorder.togglePrompter}
      />
      <ZButton label="پایان ضبط" icon={IconStop} variant="destructive" onPressed={recorder.stop} />
    </footer>
  )
}
