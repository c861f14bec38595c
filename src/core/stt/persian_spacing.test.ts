import { expect, test } from 'vitest'
import { persianSpacing } from './persian_spacing'

// "_" marks the spaces that become joiners.
test.each(['کتاب_ها را نمی_شود', 'بزرگ_ترین_ها', 'خانه_ای مثل اش', 'می_ها', 'می ۲ می ok', 'ها اول', ''])(
  'the marked spaces of "%s" become joiners',
  marked => {
    expect(persianSpacing(marked.replaceAll('_', ' '))).toBe(marked.replaceAll('_', '\u200c'))
  },
)
