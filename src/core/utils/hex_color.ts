/** Whether the text is "#RRGGBB", in either letter case. */
export const isHexColor = (text: string): boolean => /^#[0-9a-f]{6}$/i.test(text)
