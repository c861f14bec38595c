import type { Body } from '../api'

/** Returns an entry for each phone number of each card, or one for a card without any. Reads versions 2.1 to 4. */
export function readVcards(text: string): Body[] {
  return text
    .split(/^BEGIN:VCARD/im)
    .slice(1)
    .flatMap(card => {
      const properties = propertiesOf(card)
      const values = (name: string) => properties.filter(found => found.name === name).map(({ value }) => value)
      const [last = '', first = '', middle = ''] = (values('N')[0] ?? '').split(/(?<!\\);/).map(unescaped)
      const person = {
        first_name: last || first ? `${first} ${middle}` : unescaped(values('FN')[0] ?? ''),
        last_name: last,
        notes: unescaped(values('NOTE').join('\n')),
      }
      const phones = values('TEL').map(phone => phone.replace(/^tel:/i, ''))
      return (phones.length ? phones : ['']).map(phone => ({ ...person, phone }))
    })
}

const isQuotedPrintable = (line: string) => /^[^:]*QUOTED-PRINTABLE/i.test(line)

function propertiesOf(card: string) {
  const lines: string[] = []
  for (const line of card.split(/\r?\n/)) {
    const last = lines.at(-1) ?? ''
    if (last.endsWith('=') && isQuotedPrintable(last)) lines.splice(-1, 1, last.slice(0, -1) + line)
    else if (/^[ \t]/.test(line)) lines.splice(-1, 1, last + line.slice(1))
    else lines.push(line)
  }
  return lines.map(line => {
    const [, name = '', value = ''] = /^(?:[\w-]+\.)?([\w-]+)[^:]*:(.*)$/.exec(line) ?? []
    return { name: name.toUpperCase(), value: isQuotedPrintable(line) ? decodeQuoted(value) : value }
  })
}

function decodeQuoted(value: string) {
  return value.replace(/(?:=[\da-f]{2})+/gi, run =>
    new TextDecoder().decode(Uint8Array.from(run.slice(1).split('='), hex => Number.parseInt(hex, 16))),
  )
}

const unescaped = (value: string) => value.replace(/\\n/gi, '\n').replace(/\\([,;\\])/g, '$1')
