/**
 * These point along the line of reading, and the theme mirrors them in a right-to-left layout. So choose an icon as for
 * a left-to-right page: "chevron-right" leads onwards. "keyboard-arrow-left" and its like always point where they say.
 */
const DIRECTIONAL =
  /^[a-z]+-(arrow-(back|forward)(-ios(-new)?)?|chevron-(left|right)|navigate-(before|next)|log(in|out)|menu-open|send|reply|undo|redo)$/

/** What every `~icons/…` gets. No classes: an icon's `className` would replace them. */
export function iconAttributes(name: string): Record<string, string> {
  return { 'aria-hidden': 'true', 'data-icon': '', ...(DIRECTIONAL.test(name) && { 'data-directional': '' }) }
}
