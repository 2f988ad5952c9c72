import { ref, shallowRef } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'
import { run, storedList } from './storedList'

/** Entries that the server does not have yet: on show at once, and kept for the next start of the app. */
export function unsentList<Entry extends { ID: string; run?: string }>(
  ...place: Parameters<typeof storedList<Entry>>
) {
  const stored = storedList<Entry>(...place)
  const entries = shallowRef<readonly Entry[]>([])
  const isKept = ref(true)
  const find = (ID: string) => entries.value.find((entry) => entry.ID === ID)

  async function store(change: (list: readonly Entry[]) => Entry[]): Promise<void> {
    isKept.value = await stored.update(change)
  }

  function update(change: (list: readonly Entry[]) => Entry[]): void {
    entries.value = change(entries.value)
    void store(change)
  }

  function changeAll(isMeant: (entry: Entry) => boolean, fields: Partial<Entry>): void {
    const names = Object.keys(fields) as (keyof Entry)[]
    const isNews = (entry: Entry) => isMeant(entry) && names.some((name) => entry[name] !== fields[name])
    if (entries.value.some(isNews))
      update((list) => list.map((entry) => (isNews(entry) ? { ...entry, ...fields } : entry)))
  }

  return {
    /** The oldest first. Reactive. */
    get entries(): readonly Entry[] {
      return entries.value
    },

    /** False on a phone that refuses to store anything: what has not been sent ends with the app. Reactive. */
    get isKept(): boolean {
      return isKept.value
    },

    find,

    /** Shows at once, and is stored on the phone after that, unless it `isUrgent`. Resolves when it is. */
    async add(entry: Entry, { isUrgent = false } = {}): Promise<void> {
      entries.value = [...entries.value, entry]
      if (!isUrgent) await afterPaint()
      const current = find(entry.ID)
      if (current) await store((list) => [...list, { ...current, run }])
    },

    change: (ID: string, fields: Partial<Entry>): void => changeAll((entry) => entry.ID === ID, fields),
    changeAll,

    /** Resolves when the phone has stored all that was changed so far. */
    whenStored: (): Promise<unknown> => stored.read(),

    remove: (ID: string): void => update((list) => list.filter((entry) => entry.ID !== ID)),

    /** Takes up what an earlier run of the app has left. `onLeft` is called when another window has left more. */
    async restore(onLeft?: () => unknown): Promise<void> {
      const left = (await stored.takeOver(onLeft)).filter(({ ID }) => !find(ID))
      if (left.length) entries.value = [...left, ...entries.value]
    },
  }
}
