import { useSpoken } from '~/platform/device/speech'
import { StateFrame, type StateFrameProps } from './state_frame'

export function ZEmptyState(props: StateFrameProps) {
  useSpoken(props.title)
  return <StateFrame iconColors="bg-accent text-accent-foreground" {...props} />
}
