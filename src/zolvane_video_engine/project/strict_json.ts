import * as json from '~/core/network/json'

export { bool, camelModel as model, list, type Type, text } from '~/core/network/json'

/** "1e999" is valid JSON and reads as Infinity. */
export const number = new json.Codec(value => {
  if (typeof value === 'number' && Number.isFinite(value)) return value
  throw new TypeError('Expected a finite number')
})

/** A text that it does not know reads as `fallback`; anything but a text fails. */
export function oneOf<const M extends string>(members: readonly M[] | Record<M, string>, fallback: NoInfer<M>) {
  const lenient = json.oneOf(members, fallback)
  return new json.Codec(value => lenient.fromJson(json.text.orNull.fromJson(value)), lenient.toJson)
}

/** Tells a missing key, which takes `fallback`, from one that says null. */
export function whenAbsent<T>(codec: json.Codec<T>, fallback: T) {
  return new json.Codec(value => (value === undefined ? fallback : codec.fromJson(value)), codec.toJson)
}
