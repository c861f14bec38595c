import { matchesAcrossBlanks } from '~/core/utils/search'
import { faqItems } from './content/faq_items'
import { guideConcepts } from './content/guide_concepts'
import { guidePages } from './content/guide_pages'
import type { FaqItem, GuideConcept, GuideGroup, GuidePage } from './panel_guide_models'

const matches = (query: string, texts: (string | undefined)[]) => matchesAcrossBlanks(texts.join(' '), query)

export function filterGuidePages(query: string): GuidePage[] {
  return guidePages.filter(({ title, group, requiredPlan, summary, tip, steps }) =>
    matches(query, [title, group, requiredPlan, summary, tip, ...steps]),
  )
}

export function filterConcepts(query: string): GuideConcept[] {
  return guideConcepts.filter(({ title, lead, points }) => matches(query, [title, lead, ...points]))
}

export function filterFaq(query: string): FaqItem[] {
  return faqItems.filter(({ category, question, answer }) => matches(query, [category, question, answer]))
}

/** The groups in the order of their first pages. */
export function groupGuidePages(pages: readonly GuidePage[]): GuideGroup[] {
  const titles = new Set(pages.map(({ group }) => group))
  return [...titles].map(title => ({ title, pages: pages.filter(({ group }) => group === title) }))
}
