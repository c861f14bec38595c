import { type ChangeEvent, type CompositionEvent, useState } from 'react'
import { countCharacters, countCodePoints, takeCharacters, takeCodePoints } from '~/core/utils/characters'
import { normalizeDigits } from '~/core/utils/number'

export type TextControl = HTMLInputElement | HTMLTextAreaElement

interface CleanInput {
  value: string
  onEdit: (text: string) => void
  format?: ((text: string) => string) | undefined
  maxLength?: number | undefined
  countsCodePoints?: boolean | undefined
}

export function keepDigits(text: string): string {
  return normalizeDigits(text).replace(/\D/g, '')
}

/**
 * The value and handlers of an input whose text is formatted, then limited, with the cursor kept in its place.
 * Rewriting an input while a keyboard composes doubles letters, so until then only the caller gets the clean text.
 */
export function useCleanInput({ value, onEdit, format = text => text, maxLength, countsCodePoints }: CleanInput) {
  const [composing, setComposing] = useState<{ typed: string; text: string } | null>(null)
  const [count, take] = countsCodePoints ? [countCodePoints, takeCodePoints] : [countCharacters, takeCharacters]

  function clean(input: TextControl) {
    const cursor = input.selectionEnd ?? input.value.length
    const after = format(input.value.slice(cursor))
    let before = format(input.value.slice(0, cursor))
    if (maxLength !== undefined && before.length + after.length > maxLength) {
      // What was just put in gives way, never the end of the text; a text that came too long may stay as long.
      const limit = Math.max(maxLength, count(value))
      before = take(before, Math.max(0, limit - count(after)))
    }
    return { text: before + after, cursor: before.length }
  }

  function edit(input: TextControl, isComposing: boolean) {
    const { text, cursor } = clean(input)
    const differs = text !== input.value
    setComposing(differs && isComposing ? { typed: input.value, text } : null)
    if (differs && !isComposing) {
      input.value = text
      input.setSelectionRange(cursor, cursor)
    }
    if (text !== value) onEdit(text)
  }

  return {
    value: composing?.text === value ? composing.typed : value,
    onChange: (event: ChangeEvent<TextControl>) =>
      edit(event.currentTarget, (event.nativeEvent as InputEvent).isComposing),
    onCompositionEnd: (event: CompositionEvent<TextControl>) => edit(event.currentTarget, false),
  }
}
