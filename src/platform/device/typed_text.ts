const TEXT_FIELDS = 'textarea, input:not([type=checkbox], [type=radio], [type=range], [type=hidden])'

/** Whether a field of any page, in sight or not, holds text that a reload would take away. */
export function hasTypedText(): boolean {
  return [...document.querySelectorAll<HTMLInputElement>(TEXT_FIELDS)].some(field => field.value !== '')
}
