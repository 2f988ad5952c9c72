import { now } from '../clock'
import { defineState, type Demo } from '../state'

/** An entry that is out from its `createTime` on. */
interface Planned {
  createTime: number
}

const untoldOf = defineState(() => new Map<Planned, () => void>())

/** Tells of an entry now, or once it is out. Until then, only the first thing to tell counts: that there is a new entry. */
export function onceOut(demo: Demo, entry: Planned, tell: () => void): void {
  const untold = untoldOf(demo)
  if (!untold.has(entry)) untold.set(entry, tell)
  tellWhatIsOut(demo)
}

/** The server has no timers: what has come out since is told with the next request of any phone. */
export function tellWhatIsOut(demo: Demo): void {
  const untold = untoldOf(demo)
  for (const [entry, tell] of untold) {
    if (entry.createTime > now()) continue
    untold.delete(entry)
    tell()
  }
}
