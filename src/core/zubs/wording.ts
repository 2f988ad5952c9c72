import { capitalised } from '@/i18n/capitalised'
import { mark, tKey } from '@/i18n/lang'
import type { Wording } from './records'
import { zubGlobals } from './zubGlobals'

/** What the service itself calls these things, and with it any zub that has not chosen words of its own. */
const usual = {
  handover: mark('Handover', 'header'),
  handovers: mark('Handovers', 'header'),
  user: mark('Member', 'header'),
  members: mark('Members', 'header'),
  handbook: mark('Handbook', 'header'),
  housekeeping: mark('Housekeeping', 'header'),
}

/** The zub's word as a title. The service's own words are translated; those that a zub chose are not. Reactive. */
export function zubTitle(word: keyof typeof usual, wording: Wording = zubGlobals.zub?.wording ?? {}): string {
  return capitalised(tKey(capitalised(wording[word] || usual[word]), 'header'))
}

const usualWithin = {
  handover: mark('handover', 'handover'),
  handovers: mark('handovers', 'handover'),
}

/** The zub's word as it stands within a sentence. Reactive. */
export function zubWord(word: keyof typeof usualWithin): string {
  return tKey(zubGlobals.zub?.wording?.[word] || usualWithin[word], 'handover')
}
