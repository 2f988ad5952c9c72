import type { Member } from './member'

function leaving({ isLeaving, keepsDrafts }: Member): RegExp[] {
  if (!isLeaving) return [/^(Stay|Cancel|Keep)/]
  return keepsDrafts ? [/^Save draft/, /^(Discard|Delete)/] : [/^(Discard|Delete)/]
}

const roomIn = (text: string) => /“.*(Room \d+)/.exec(text)?.[1]

/** Whether a row is about another room than the question. */
export const isOfOtherRoom = (row: string, question: string): boolean => {
  const room = roomIn(question)
  return room !== undefined && /Room \d+/.test(row) && !row.includes(room)
}

/** What the app asks or tells in a dialog, by its words, and the buttons that an honest member taps: the first that is there. */
const questions: { asks: RegExp; tap: RegExp[] | ((member: Member) => RegExp[]) }[] = [
  {
    asks: /Is it there already/,
    tap: ({ current, left }) => [...[current, ...left].map((mark) => new RegExp(`\\b${mark}\\b`)), /^No, /],
  },
  // The one that they have pointed at, in other words.
  { asks: /Overwrite this/, tap: [/^Overwrite/] },
  // Nothing on the screen tells whether it has been done.
  { asks: /Send it again/, tap: [/^Cancel/] },
  { asks: /still being saved/, tap: ({ isLeaving }) => (isLeaving ? [/^Leave/] : [/^Wait/]) },
  { asks: /unsaved comment/i, tap: ({ isLeaving }) => (isLeaving ? [/^Save draft/] : [/^Cancel/]) },
  {
    asks: /This has not been saved|will not be saved twice/,
    tap: (member) => [/^Try again/, /^OK$/, ...leaving(member)],
  },
  { asks: /incomplete checklist|book this consumption/i, tap: [/^Continue/] },
  { asks: /another response/, tap: [/^OK/] },
  { asks: /be marked as done/, tap: [/^Yes/] },
  { asks: /not completed/, tap: [/^(Try again|Wait)$/] },
  { asks: /discard|leave/i, tap: leaving },
  { asks: /^(No connection|Action Failure|Error)|failed|could not/i, tap: [/^(OK|Close)$/] },
]

/** The one of the buttons that the member taps, if they know an answer. */
export function answerTo(text: string, buttons: readonly string[], member: Member): string | undefined {
  const tap = questions.find(({ asks }) => asks.test(text))?.tap ?? []
  const choices = typeof tap === 'function' ? tap(member) : tap
  return choices.flatMap((choice) => buttons.filter((label) => choice.test(label)))[0]
}
