import { StateFrame, type StateFrameProps } from './state_frame'

export function ZEmptyState(props: StateFrameProps) {
  return <StateFrame iconColors="bg-accent text-accent-foreground" {...props} />
}
