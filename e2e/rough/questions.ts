import type { Member } from './member'

/** What the app asks or tells in a dialog, by its words, and the button that an honest member taps. The first row that fits holds. */
const questions: { asks: RegExp; tap: RegExp | ((member: Member, text: string) => RegExp) }[] = [
  {
    asks: /what you have just sent/i,
    tap: ({ current }, text) => (text.includes(current) ? /^Yes/ : /^No/),
  },
  { asks: /unsaved comment/i, tap: ({ wayOut }) => (wayOut ? /^Save draft/ : /^Cancel/) },
  { asks: /not completed/, tap: /^(Try again|Wait)$/ },
  { asks: /discard|leave/i, tap: ({ wayOut }) => wayOut ?? /^(Stay|Cancel|Keep)/ },
  { asks: /^(No connection|Action Failure|Error)|failed|could not/i, tap: /^(OK|Close)$/ },
]

export function answerTo(text: string, member: Member): RegExp | undefined {
  const tap = questions.find(({ asks }) => asks.test(text))?.tap
  return typeof tap === 'function' ? tap(member, text) : tap
}
