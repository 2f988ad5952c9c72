interface Rule {
  pattern: RegExp
  why: string
}

/** How a language is written, as far as a check can tell. */
export interface Convention {
  /** Its script, besides Latin letters for names and placeholders. */
  script: RegExp
  /** No blanks stand between its words, so a text need not keep the blank at either end of its key. */
  hasNoBlanks?: boolean
  /** What must not be in its texts. */
  ruledOut?: Rule[]
}

const latin: Convention = { script: /\p{sc=Latin}/u }
const cyrillic: Convention = { script: /\p{sc=Cyrillic}/u }
const chinese: Convention = { script: /\p{sc=Han}/u, hasNoBlanks: true }

const informal: Rule = {
  pattern: /(?<!\p{L})(du|dich|dir|dein(e[mnrs]?)?|euch|euer|eure[mnrs]?)(?!\p{L})/iu,
  why: 'This language addresses the reader formally.',
}
const formal: Rule = {
  pattern: /(?<!\p{L})(Sie|Ihnen|Ihr(e[mnrs]?)?)(?!\p{L})/u,
  why: 'This language addresses the reader informally.',
}

const conventions: Partial<Record<string, Convention>> = {
  bg: cyrillic,
  de: { ...latin, ruledOut: [informal] },
  el: {
    script: /\p{sc=Greek}/u,
    ruledOut: [
      { pattern: /[?\u037E]/u, why: 'A Greek question ends with a semicolon.' },
      { pattern: /[\u1F00-\u1FFF]/u, why: 'Greek has only the plain accent and the diaeresis.' },
      { pattern: /…/u, why: 'An ellipsis is three full stops.' },
    ],
  },
  ja: { script: /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]/u, hasNoBlanks: true },
  ka: {
    script: /\p{sc=Georgian}/u,
    ruledOut: [
      { pattern: /[\u1C90-\u1CBF]/u, why: 'Georgian has no capital letters.' },
      { pattern: /„/u, why: 'Georgian texts quote with "…" or “…”.' },
      { pattern: /…/u, why: 'An ellipsis is three full stops.' },
    ],
  },
  km: {
    script: /\p{sc=Khmer}/u,
    hasNoBlanks: true,
    ruledOut: [
      { pattern: /[\u17E0-\u17E9]/u, why: 'Digits are 0 to 9.' },
      { pattern: /[:,;]/u, why: 'Khmer has its own colon (៖), and a blank in place of a comma.' },
    ],
  },
  my: {
    script: /\p{sc=Myanmar}/u,
    hasNoBlanks: true,
    ruledOut: [
      { pattern: /[\u1040-\u1049]/u, why: 'Digits are 0 to 9.' },
      {
        pattern: /[?!,:;]/u,
        why: 'Burmese has its own full stop (။) and comma (၊), and a hyphen for a colon.',
      },
    ],
  },
  ru: {
    ...cyrillic,
    ruledOut: [
      { pattern: /ё/iu, why: 'Russian texts write е for ё.' },
      { pattern: /[«»„“”]/u, why: 'Russian texts quote with straight marks.' },
      {
        pattern: /[–—…\u00A0\u202F]/u,
        why: 'A dash is a hyphen, an ellipsis three full stops, a blank an ordinary one.',
      },
    ],
  },
  th: { script: /\p{sc=Thai}/u, hasNoBlanks: true },
  uk: cyrillic,
  zh: chinese,
}

/** Whether the language addresses its readers informally, where the one that it falls back on does not. */
export const isInformal = (id: string): boolean => id.endsWith('_du')

export const addressesFormally = (text: string): boolean => formal.pattern.test(text)

export function conventionOf(id: string): Convention {
  const convention = conventions[id.slice(0, 2)] ?? latin
  return isInformal(id) ? { ...convention, ruledOut: [formal] } : convention
}
