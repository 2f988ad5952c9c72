import { watch } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { whenOutdated } from '@/core/http/whenOutdated'
import type { CategoryNode } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { groupBy } from '@/lib/collections/groupBy'
import { within } from '@/lib/within'
import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import type { PostRecord } from '../post/postRecord'

export interface IdeaCategoriesAnswer {
  categories?: WireList<CategoryNode & { zubID: WireNumber }>
}

const request = () => ajax<IdeaCategoriesAnswer>('ideas/categories.json')

/** Gives each zub its categories, by which the look-ups in `zubs` find them. */
function apply(answer: IdeaCategoriesAnswer): void {
  const { categories } = ensureHolds(answer, 'categories')
  const byZub = groupBy(toList(categories), ({ zubID }) => toNumber(zubID))
  for (const { ID } of zubs.getArray()) zubs.setIdeaCategories(ID, byZub.get(ID) ?? [])
}

const LONGEST_LOOK_MS = 4000

export const ideaCategories = {
  /** Reads them unless they are there: the stored ones first, then the fresh. Rejects when neither can be had. */
  async load(): Promise<void> {
    if (!zubs.getAllIdeaCategories()) await request().getc().map(apply)
  },

  /** For a form: those that are there will do at first, and are read anew behind it. */
  async loadAnew(): Promise<void> {
    if (zubs.getAllIdeaCategories()) void ideaCategories.lookAgain()
    else await ideaCategories.load()
  },

  /** For after a change of the categories. */
  refresh: (): Promise<void> => request().get().then(apply),

  /** The same for a change by others. Nobody has to wait for a server that does not answer. */
  lookAgain: (): Promise<void> =>
    within(
      LONGEST_LOOK_MS,
      ideaCategories.refresh().catch(() => undefined),
    ),

  /** Reactive; "" while they are unknown. */
  nameOf: ({ zubID, categoryID }: Pick<PostRecord, 'zubID' | 'categoryID'>): string =>
    zubs.getIdeaCategory(zubID, categoryID)?.name ?? '',
}

/** Keeps the categories at hand while the screen lives, as they are now: a zub that comes later comes without them. */
export function useIdeaCategories(): void {
  watch(
    () => zubs.get(),
    () => ideaCategories.load().catch(() => undefined),
    { immediate: true },
  )
  whenOutdated(ideaCategories.lookAgain)
}
