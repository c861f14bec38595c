import type { HTMLAttributes, KeyboardEvent, MouseEvent, PointerEvent, Ref } from 'react'
import { haptics, type Impact } from '~/platform/device/haptics'
import { cx } from '../cx'
import { beginPress, claimLongPress, isOwn } from './press'
import { showTooltip } from './show_tooltip'

export type ZHaptic = 'none' | Impact

/** What a control does when it is used. Without one it is disabled. */
export type ZAction<Value extends unknown[] = []> = ((...value: Value) => void) | null | undefined

type OwnHandlers = 'onClick' | 'onContextMenu' | 'onPointerDown'

export interface ZPressableProps extends Omit<HTMLAttributes<HTMLElement>, OwnHandlers> {
  onTap?: ZAction
  /** Without one, a control with a `title` shows that when it is held. */
  onLongPress?: ZAction
  haptic?: ZHaptic | undefined
  pressedScale?: number | undefined
  semanticLabel?: string | undefined
  /** It holds other controls, which a `<button>` may not. Using one of them neither presses nor taps this one. */
  container?: boolean | undefined
  /** Without an action it is a plain box, not a disabled control. A `container` keeps its content mounted either way. */
  optional?: boolean | undefined
  /** "submit": Enter in a field of the surrounding `<form>` runs `onTap`, in place of the form's own submit. */
  type?: 'button' | 'submit' | undefined
  testId?: string | undefined
  ref?: Ref<HTMLButtonElement & HTMLDivElement> | undefined
}

export function playHaptic(haptic: ZHaptic): void {
  if (haptic !== 'none') haptics.play(haptic)
}

/** The press of everything tappable. It has no look of its own: `className` lays it out and draws it. */
export function ZPressable({
  onTap,
  onLongPress,
  haptic = 'selection',
  pressedScale = 0.97,
  semanticLabel,
  container = false,
  optional = false,
  type = 'button',
  testId,
  className,
  onKeyDown,
  ...attributes
}: ZPressableProps) {
  const isEnabled = Boolean(onTap || onLongPress)
  if (optional && !isEnabled) {
    return <div data-testid={testId} className={className} tabIndex={onTap === null ? -1 : undefined} {...attributes} />
  }

  function tap() {
    if (!onTap) return
    playHaptic(haptic)
    onTap()
  }

  const { title } = attributes
  const shared = {
    'aria-label': semanticLabel,
    // Else a tooltip that repeats the name is read out after it.
    'aria-description': title && semanticLabel?.includes(title) ? '' : undefined,
    'data-testid': testId,
    ...attributes,
    className: cx('z-pressable', className),
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (!isEnabled || event.button !== 0 || !isOwn(event)) return
      beginPress(event.currentTarget, event.nativeEvent, pressedScale, Boolean(onLongPress || title))
    },
    onClick(event: MouseEvent<HTMLElement>) {
      if (!isOwn(event)) return
      if (type === 'submit') event.preventDefault()
      tap()
    },
    // Also the menu key and the right mouse button, which so stand in for a long press.
    onContextMenu(event: MouseEvent<HTMLElement>) {
      if (!isOwn(event)) return
      event.preventDefault()
      if (!(onLongPress || title) || !claimLongPress()) return
      playHaptic('medium')
      if (onLongPress) onLongPress()
      else if (title) showTooltip(title, event.currentTarget)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      onKeyDown?.(event)
      if (!container || event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
      event.preventDefault()
      if (!event.repeat) tap()
    },
  }

  // Not the attribute `disabled`: a button that its own press switches off would drop the focus to the top of the page.
  const isBusy = attributes['aria-busy'] === true
  const isOff = !isEnabled || isBusy || undefined
  const tabIndex = isEnabled || isBusy ? 0 : -1
  if (!container) return <button type={type} tabIndex={tabIndex} aria-disabled={isOff} {...shared} />
  // biome-ignore lint/a11y/useSemanticElements: a <button> may not hold other controls
  return <div role="button" tabIndex={tabIndex} aria-disabled={isOff} {...shared} />
}
