import { ajax } from '@/core/http/ajax'
import type { UserRecord } from '@/core/members/records'
import { userCore } from '@/core/session/userCore'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { localeLoader } from '@/i18n/localeLoader'
import { debounce } from '@/lib/debounce'
import { rootBus } from '@/lib/rootBus'
import {
  bestLanguage,
  type Candidate,
  defaultCandidates,
  type LanguageSource,
  toCandidate,
} from './candidates'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** The catalogue of this language id is now in use. */
    language_changed: [id: string]
  }
}

export interface LanguagesAnswer {
  /** By key. `ID` is the language id and `native` the language's name for itself. */
  languages: Record<string, { ID: string; name: string; native: string }>
}

/** Candidates arrive in bursts; one choice is made after the last. */
const SETTLE_MS = 10

const debugNumber = Math.random()
let candidates: Candidate[] = []
const chooseSoon = debounce(() => void updateCurrentLanguage(), SETTLE_MS)

function propose(...added: Candidate[]): void {
  candidates.push(...added)
  chooseSoon()
}

/** Applies the best candidate now. When its catalogue cannot be loaded, this rejects and the language stays. */
async function updateCurrentLanguage(): Promise<void> {
  chooseSoon.cancel()
  const id = bestLanguage(candidates, localeLoader.has)
  if (await localeLoader.activate(id)) rootBus.emit('language_changed', id)
}

function addLanguage(id: string | undefined, source: LanguageSource): void {
  if (id) propose(toCandidate(id, source))
}

function addDefaultLanguages(): void {
  propose(...defaultCandidates(navigator.language))
}

/** The language operations of `user`: the member's language wins over the zub's, and that over the device's. */
export const languageChoice = {
  addLanguage,
  addDefaultLanguages,
  updateCurrentLanguage,

  getLanguage: localeLoader.activeId,

  resetLanguage(): void {
    candidates = []
    addDefaultLanguages()
  },

  initLanguage(member: UserRecord): void {
    const zub = zubGlobals.zub?.language ? zubGlobals.zub : (zubs.get()[member.homezubID] ?? zubs.getFirst())
    addLanguage(zub?.language, 'zub')
    addLanguage(member.language, 'user')
  },

  async getAvailableLanguages(): Promise<LanguagesAnswer['languages']> {
    return (await ajax<LanguagesAnswer>('gettext/getAvailableLanguages').get()).languages
  },

  /** For support cases: tells the server how a language came to be chosen. */
  async sendLanguageDebugMessage(chosenID: string): Promise<void> {
    const hash = `debugFrontendLang-${debugNumber}`
    const userid = userCore.get().ID
    const list = candidates.map(({ id, source, priority }) => ({ l: id, s: source, p: priority }))
    const info = { list, browser: navigator.userAgent, userid, setlang: chosenID, navi: '' }
    await ajax('error/post').post({ hash, text: `${hash}-${userid}`, info, level: 1 })
  },
}
