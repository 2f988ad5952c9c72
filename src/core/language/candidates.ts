import { DEFAULT_LANGUAGE } from '@/i18n/localeLoader'

/** Who proposed a language, and how much that counts. */
const priorities = { def: 1, nav: 5, zub: 10, user: 20 }

export type LanguageSource = keyof typeof priorities

export interface Candidate {
  id: string
  source: LanguageSource
  priority: number
}

const deviceLanguages = ['de_DE.utf8.quivora', 'it_IT.utf8.quivora', DEFAULT_LANGUAGE]

/** Some records write the id with a "/" in place of a full stop. */
export function toCandidate(id: string, source: LanguageSource): Candidate {
  return { id: id.replace('/', '.'), source, priority: priorities[source] }
}

export function defaultCandidates(deviceLanguage: string): Candidate[] {
  const matching = deviceLanguages.filter((id) => deviceLanguage.startsWith(id.slice(0, 2)))
  return [...matching.map((id) => toCandidate(id, 'nav')), toCandidate(DEFAULT_LANGUAGE, 'def')]
}

/** The highest priority among the languages that can be shown; of equals, the first. */
export function bestLanguage(candidates: Candidate[], isAvailable: (id: string) => boolean): string {
  const ranked = candidates.filter(({ id }) => isAvailable(id)).sort((a, b) => b.priority - a.priority)
  return ranked[0]?.id ?? DEFAULT_LANGUAGE
}
