import { useLayoutEffect } from 'react'

/** Before Chrome 123 a text area stays as high as its rows, so it is given the height of its text. */
export function useGrowingArea(id: string): void {
  useLayoutEffect(() => {
    const area = CSS.supports('field-sizing', 'content') ? null : document.getElementById(id)
    const box = area?.parentElement
    if (!(area instanceof HTMLTextAreaElement) || !box) return
    // The box stands still meanwhile, or a page that is scrolled to its end would jump.
    box.style.height = `${box.offsetHeight}px`
    area.style.height = ''
    area.style.height = `${area.scrollHeight}px`
    box.style.height = ''
  })
}
