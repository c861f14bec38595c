export function parseNeverSay(text: string): string[] {
  const pieces = text.split(/[،,;\n\r]+/).map(piece => piece.trim())
  return [...new Set(pieces.filter(piece => piece !== ''))]
}

export const formatNeverSay = (items: readonly string[]): string => items.join('، ')
