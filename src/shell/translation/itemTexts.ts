interface Version {
  title: string
  text: string
}

/** What of an item can be translated, over all kinds. */
export interface ItemTexts extends Partial<Record<(typeof HEAD | typeof FACTS)[number], string>> {
  /** Of an article, whose texts belong to its versions. */
  showVersion?: Version
  tags?: string[]
  displayStatus?: string[]
  poll?: Version & { answers: { text: string }[] }
}

const HEAD = ['title', 'text'] as const
const FACTS = ['name', 'description', 'model', 'make', 'serialNumber'] as const

/** A copy of the item in which `change` was applied to each text that can be translated, in the order of the request. */
export function mapTexts<Item extends ItemTexts>(item: Item, change: (text: string) => string): Item {
  const { showVersion, tags, displayStatus, poll } = item
  const filled = (keys: readonly (keyof Item & (typeof HEAD | typeof FACTS)[number])[]) =>
    Object.fromEntries(keys.flatMap((key) => (item[key] ? [[key, change(item[key])]] : [])))
  const version = ({ title, text }: Version) => ({ title: change(title), text: change(text) })

  return {
    ...item,
    ...filled(HEAD),
    ...(showVersion && { showVersion: { ...showVersion, ...version(showVersion) } }),
    ...(tags && { tags: tags.map(change) }),
    ...filled(FACTS),
    ...(displayStatus && { displayStatus: displayStatus.map(change) }),
    ...(poll && {
      poll: {
        ...poll,
        ...version(poll),
        answers: poll.answers.map((answer) => ({ ...answer, text: change(answer.text) })),
      },
    }),
  }
}
