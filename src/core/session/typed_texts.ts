import { hasEnded, thisTab } from '~/platform/device/tabs'
import { notifierProvider } from '~/platform/providers/container'
import * as json from '../network/json'
import { DAY_MS } from '../utils/durations'
import { AccountRecords } from './account_records'

const TypedText = json.model({ text: json.text, atMs: json.number })
type TypedText = json.Type<typeof TypedText>

const slotOf = (key: string) => `${thisTab} ${key}`

/** This tab's own words. */
export const textIn = (texts: Readonly<Record<string, TypedText>>, key: string): string | undefined =>
  texts[slotOf(key)]?.text

/** What was typed and not sent yet, for Android may end the page at any moment. Each tab has its own. */
class TypedTexts extends AccountRecords<TypedText> {
  constructor() {
    super('typed_texts', TypedText)
  }

  /** With what a page that has ended left in the last day: it is this one's from now on. */
  find(key: string): string | undefined {
    const isLeft = ([slot, { atMs }]: [string, TypedText]) =>
      slot.endsWith(` ${key}`) && hasEnded(Number.parseFloat(slot)) && atMs > Date.now() - DAY_MS
    const [left] = Object.entries(this.state).findLast(isLeft) ?? []
    if (left && textIn(this.state, key) === undefined) this.move(left, slotOf(key))
    return textIn(this.state, key)
  }

  type(key: string, text: string): void {
    if (text) this.put(slotOf(key), { text, atMs: Date.now() })
    else this.remove(slotOf(key))
  }
}

export const typedTextsProvider = notifierProvider(() => new TypedTexts())
