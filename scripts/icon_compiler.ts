/**
 * These point along the line of reading, and the theme mirrors them in a right-to-left layout. So choose an icon as for
 * a left-to-right page: "chevron-right" leads onwards. "keyboard-arrow-left" and its like always point where they say.
 */
const DIRECTIONAL =
  /^[a-z]+-(arrow-(back|forward)(-ios(-new)?)?|chevron-(left|right)|navigate-(before|next)|log(in|out)|menu-open|send|reply|undo|redo)$/

/** The module of a `~icons/…`: its shapes alone, for `drawIcon` knows what all icons have in common. */
export function compileIcon(svg: string, _set: string, name: string): string {
  const shapes = svg
    .replace(/<\/?svg.*?>/g, '')
    .replaceAll('fill-rule', 'fillRule')
    .replaceAll(' fill="currentColor"', '')
  const isSingle = shapes.lastIndexOf('<') === 0
  return `
    import { drawIcon } from '/src/design_system/draw_icon'
    export default drawIcon(${isSingle ? shapes : `<>${shapes}</>`}, ${DIRECTIONAL.test(name)})
  `
}
