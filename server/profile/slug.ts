const LATIN = new Map(
  (
    'آ:a ا:a ب:b پ:p ت:t ث:s ج:j چ:ch ح:h خ:kh د:d ذ:z ر:r ز:z ژ:zh س:s ش:sh ص:s ض:z ط:t ظ:z ع:a ' +
    'غ:gh ف:f ق:gh ک:k گ:g ل:l م:m ن:n و:o ه:h ی:i ئ:i'
  )
    .split(' ')
    .map(pair => pair.split(':') as [string, string]),
)

/** The name in Latin letters, with a number where another agent has it already. */
export function slugFor(name: string, taken: readonly (string | null)[]): string {
  const latin = Array.from(name.toLowerCase(), letter => LATIN.get(letter) ?? letter).join('')
  const base = latin.match(/[a-z0-9]+/g)?.join('-') ?? 'agent'
  let slug = base
  for (let count = 2; taken.includes(slug); count++) slug = `${base}-${count}`
  return slug
}
