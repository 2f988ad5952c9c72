import type { CategoryNode } from '@/core/zubs/records'
import { toNumber } from '@/lib/wire'

/** A category as the member edits it. A new one has no ID yet. */
export interface CategoryDraft {
  key: number
  ID?: number
  zubID: number
  name: string
  storedName: string
  ideaCount: number
}

export interface CategoryChanges {
  editedCategories: { ID: number; newName: string }[]
  deletedCategories: { ID: number; name: string }[]
  newCategories: { zubID: number; name: string }[]
}

export const toDrafts = (
  zubID: number,
  categories: readonly CategoryNode[],
  counts: Readonly<Record<string, number | string>>,
): CategoryDraft[] =>
  categories.map(({ ID, name }) => ({
    key: toNumber(ID),
    ID: toNumber(ID),
    zubID,
    name,
    storedName: name,
    ideaCount: toNumber(counts[ID]),
  }))

/** The zub has several categories of that name. */
export function hasSameName(drafts: readonly Pick<CategoryDraft, 'zubID' | 'name'>[]): boolean {
  const names = drafts.filter(({ name }) => name).map(({ zubID, name }) => `${zubID} ${name}`)
  return new Set(names).size < names.length
}

/** The drafts after a try that may have arrived: what is stored by now as it was sent counts as stored, and a new one has its ID. */
export const withArrived = (
  drafts: readonly CategoryDraft[],
  sent: readonly CategoryDraft[],
  stored: (zubID: number) => readonly CategoryNode[],
): CategoryDraft[] =>
  drafts.map((draft) => {
    const before = sent.find(({ key }) => key === draft.key)
    const isIt = ({ ID, name }: CategoryNode) =>
      name === before?.name && [undefined, toNumber(ID)].includes(draft.ID)
    const twin = stored(draft.zubID).find(isIt)
    return twin ? { ...draft, ID: toNumber(twin.ID), storedName: twin.name } : draft
  })

/** What to save. An emptied name deletes its category, unless that holds ideas: then it keeps its name. */
export function changesOf(
  drafts: readonly CategoryDraft[],
  removed: readonly CategoryDraft[],
): CategoryChanges {
  const isEmpty = ({ name }: CategoryDraft) => name === '' || name === ' '
  const named = drafts.filter((draft) => !isEmpty(draft))
  const emptied = drafts.filter((draft) => isEmpty(draft) && !draft.ideaCount)
  return {
    editedCategories: named.flatMap(({ ID, name, storedName }) =>
      ID && name !== storedName ? { ID, newName: name } : [],
    ),
    deletedCategories: [...removed, ...emptied].flatMap(({ ID, storedName }) =>
      ID ? { ID, name: storedName } : [],
    ),
    newCategories: named.flatMap(({ ID, zubID, name }) => (ID ? [] : { zubID, name })),
  }
}

export const hasChanges = ({
  editedCategories,
  deletedCategories,
  newCategories,
}: CategoryChanges): boolean => editedCategories.length + deletedCategories.length + newCategories.length > 0
