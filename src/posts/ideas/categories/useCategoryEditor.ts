/*
 * Holds the editable copy of the idea categories of several zubs and works out from it what to
 * save. Loading fills the drafts, the member's edits change them, and the changes are derived from
 * drafts and removed ones together. Saving compares the drafts with freshly read categories, so
 * that neither a colleague's rename nor an earlier try that did arrive is overlooked.
 */
import { computed, proxyRefs, reactive, ref, shallowRef, watch } from 'vue'
import { OtherResponse } from '@/common/sending/otherResponse'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useInputGuard } from '@/common/form/useInputGuard'
import { useLoadOnce } from '@/core/http/useLoad'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs as zubsService } from '@/core/zubs/zubs'
import { toNumber } from '@/lib/wire'
import { ideaCategories } from '../ideaCategories'
import { categoriesApi } from './categoriesApi'
import {
  changesOf,
  hasChanges,
  hasSameName,
  toDrafts,
  withArrived,
  type CategoryDraft,
} from './categoryChanges'

/** The idea categories of the member's zubs, as they edit them. Nothing changes until they save. */
export function useCategoryEditor(zubs: readonly ZubRecord[], firstZubID: number, onSaved: () => void) {
  const zubID = ref(firstZubID)
  const drafts = ref<CategoryDraft[]>([])
  const removed = shallowRef<CategoryDraft[]>([])
  /** The category that could not be deleted, because it holds ideas. */
  const refusedKey = ref<number>()
  let lastKey = 0

  const load = useLoadOnce(async () => {
    // Both have to finish before the counts are handed on, because the watcher below reads the
    // zubs' categories at that moment.
    const [counts] = await Promise.all([categoriesApi.getIdeaCounts(), ideaCategories.refresh()])
    return counts
  })
  watch(load.data, (counts) => {
    if (counts) drafts.value = zubs.flatMap((zub) => toDrafts(zub.ID, zub.ideaCategories ?? [], counts))
  })

  const changes = computed(() => changesOf(drafts.value, removed.value))
  const { hasEntries } = useInputGuard(() => changes.value)

  function deleteCategory(draft: CategoryDraft): void {
    // A deletion that goes through also clears an earlier refusal. Only a draft with an ID is
    // remembered as removed; a new one just vanishes, as the server knows nothing of it.
    refusedKey.value = draft.ideaCount ? draft.key : undefined
    if (draft.ideaCount) return
    drafts.value = drafts.value.filter(({ key }) => key !== draft.key)
    if (draft.ID) removed.value = [...removed.value, draft]
  }

  function addCategory(): void {
    refusedKey.value = undefined
    // Stored drafts use their ID as key, so new ones count down from -1 to stay apart from them.
    drafts.value.push(
      reactive({ key: --lastKey, zubID: zubID.value, name: '', storedName: '', ideaCount: 0 }),
    )
  }

  const storedIn = (ID: number) => zubsService.getIdeaCategories(ID) ?? []

  /** What a colleague has renamed since is read before it gets another name. */
  async function catchUp(): Promise<void> {
    await ideaCategories.refresh()
    const renamed: [draft: CategoryDraft, now: string][] = []
    // Say 'Bar' has become 'Pub' elsewhere. An untouched draft follows in both names and sends
    // nothing. One edited to 'Lounge' is reported, and the callback makes 'Pub' its stored name,
    // so 'Lounge' still counts as a change. The name has to be compared before storedName moves.
    for (const draft of drafts.value) {
      const now = storedIn(draft.zubID).find(({ ID }) => toNumber(ID) === draft.ID)?.name
      if (now === undefined || now === draft.storedName) continue
      if (draft.name === draft.storedName) draft.name = now
      if (draft.name === now) draft.storedName = now
      else renamed.push([draft, now])
    }
    if (!renamed.length) return
    throw new OtherResponse(
      renamed.map(([, now]) => now),
      () => renamed.forEach(([draft, now]) => (draft.storedName = now)),
    )
  }

  const saving = useFormSubmit({
    said: () => ({ drafts: drafts.value }),
    catchUp,
    newest: () => ({
      /** What has arrived gets its ID, so that only the rest is sent: a zub has no two of one name. */
      async read({ drafts: sent }: { drafts: CategoryDraft[] }) {
        // The refresh comes first, since storedIn reads what it has set. Removed categories that
        // are no longer stored are dropped, so they are not deleted twice.
        await ideaCategories.refresh()
        drafts.value = withArrived(drafts.value, sent, storedIn)
        removed.value = removed.value.filter(({ ID, zubID }) =>
          storedIn(zubID).some((one) => toNumber(one.ID) === ID),
        )
        return []
      },
    }),
    send: () => (hasChanges(changes.value) ? categoriesApi.save(changes.value) : Promise.resolve()),
    leave: onSaved,
  })

  // Only `categories` is narrowed to the chosen zub; the name check and saving cover the drafts of
  // all zubs, so switching loses no edits.
  return proxyRefs({
    load,
    zubID,
    categories: computed(() => drafts.value.filter((draft) => draft.zubID === zubID.value)),
    refusedKey,
    sameName: computed(() => hasSameName(drafts.value)),
    hasChanges: computed(hasEntries),
    addCategory,
    deleteCategory,
    save: saving.submit,
    isBusy: saving.isSaving,
  })
}
