import { type CustomContainerComponentProps, Virtualizer, type VirtualizerProps } from 'virtua'

/** The library switches the pointer off until 150 ms after a scroll, which loses the tap or the swipe that follows one. */
const tappable =
  (Tag: 'div' | 'ul') =>
  ({ style, ...box }: CustomContainerComponentProps) => <Tag {...box} style={{ ...style, pointerEvents: undefined }} />

const BOXES = { div: tappable('div'), ul: tappable('ul') }

/** Builds only the rows near the screen, for a list that knows its place in its scroller; else see `ZVirtualRows`. */
export function ZVirtualizer<T>({ as = 'div', ...list }: Omit<VirtualizerProps<T>, 'as'> & { as?: 'div' | 'ul' }) {
  return <Virtualizer as={BOXES[as]} {...list} />
}
