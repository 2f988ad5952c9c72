import { nextTick, type ObjectDirective } from 'vue'

const groupOf = new Map<HTMLElement, string>()
const waiting = new Set<string>()

function level(group: string): void {
  waiting.delete(group)
  const members = [...groupOf].flatMap(([element, name]) => (name === group ? [element] : []))
  for (const member of members) member.style.width = 'auto'
  const widest = Math.max(0, ...members.map((member) => member.offsetWidth))
  if (members.length < 2 || !widest) return
  // `offsetWidth` is rounded; the spare pixels keep the widest from wrapping.
  for (const member of members) member.style.width = `${widest + 2}px`
}

/** Once per update, however many members came or went in it. */
function levelSoon(group: string): void {
  if (waiting.has(group)) return
  waiting.add(group)
  void nextTick(() => level(group))
}

function join(element: HTMLElement, { value }: { value: string }): void {
  leave(element)
  groupOf.set(element, value)
  levelSoon(value)
}

function leave(element: HTMLElement): void {
  const group = groupOf.get(element)
  groupOf.delete(element)
  if (group !== undefined) levelSoon(group)
}

/** `v-width-group="'name'"` makes all elements of that name as wide as the widest, wherever they stand. */
export const vWidthGroup: ObjectDirective<HTMLElement, string> = {
  mounted: join,
  updated: join,
  unmounted: leave,
}
