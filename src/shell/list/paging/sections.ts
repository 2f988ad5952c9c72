/** A run of neighbouring entries that fall into the same section. */
export interface SectionRun<Item> {
  /** Unique even when the server's order comes back to a section. */
  key: string
  /** Nothing for entries that stand under no header. */
  name: string | undefined
  items: Item[]
}

export function toSectionRuns<Item>(
  items: readonly Item[],
  sectionOf: (item: Item) => string | undefined,
): SectionRun<Item>[] {
  const runs: SectionRun<Item>[] = []
  for (const item of items) {
    const name = sectionOf(item)
    const last = runs.at(-1)
    if (last && last.name === name) last.items.push(item)
    else
      runs.push({
        key: `${name ?? ''}/${runs.filter((run) => run.name === name).length}`,
        name,
        items: [item],
      })
  }
  return runs
}
