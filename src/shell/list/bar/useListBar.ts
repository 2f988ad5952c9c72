/*
 * Supplies the actions behind a list's bottom bar: each opens a sheet or picker where there is
 * something to ask, then hands the answer to the list or the bar's own callbacks. List and bar
 * come in as getters, so each action reads their state at the time of the tap. A dismissed sheet
 * yields undefined and changes nothing.
 */
import { computed, onScopeDispose } from 'vue'
import { t } from '@/i18n/lang'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { chooseOne } from '@/ui/dialogs/sheets'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { useBottomBar } from '../../screen/useBottomBar'
import SearchSheet from '../sheets/SearchSheet.vue'
import type { BarConfig, BarHost, BarMenu, CreateChoice } from './barConfig'

const CreateSheet = lazyDialog(() => import('../sheets/CreateSheet.vue'))
const FilterSheet = lazyDialog(() => import('../sheets/FilterSheet.vue'))

/** What the buttons of a list's bottom bar do. */
export function useListBar(list: () => BarHost, bar: () => BarConfig) {
  // Kinds without a zub are dropped, so each kind left gives at least one choice in `create`.
  const createKinds = computed(() => bar().create?.kinds.filter((kind) => kind.zubs.length) ?? [])
  let sheet: Pick<DialogHandle, 'dismiss'> | undefined

  useBottomBar()
  // A sheet opened through `answerOf` would otherwise stay open after the screen that it acts on
  // has gone.
  onScopeDispose(() => sheet?.dismiss())

  function answerOf<Result>(dialog: DialogHandle<Result>): Promise<Result | undefined> {
    sheet = dialog
    return unlessDismissed(dialog)
  }

  return {
    createKinds,

    openFilters: () => answerOf(dialogs.open(FilterSheet, { list: list(), bar })),

    search: async (key: string): Promise<void> => {
      const text = await answerOf(dialogs.open(SearchSheet, { text: list().filters[key] ?? '' }))
      // Compared with undefined rather than tested for truth: an empty text is an answer too, and
      // removes the search filter.
      if (text !== undefined) await list().setFilters({ [key]: text })
    },

    sort: async (): Promise<void> => {
      const options = bar().sorts ?? []
      const sort = await chooseOne({ title: t('Sort', 'home'), options, selected: list().filters.sort })
      if (sort) await list().setFilters({ sort })
    },

    switchMenu: async ({ label, entries }: BarMenu): Promise<void> => {
      const options = entries.map((entry) => ({ value: entry, label: entry.label }))
      const selected = entries.find((entry) => entry.isCurrent)
      const entry = entries.length === 1 ? entries[0] : await chooseOne({ title: label, options, selected })
      await entry?.run()
    },

    /** Asks for kind and zub only when there is a choice. */
    create: async (): Promise<void> => {
      const kinds = createKinds.value
      // One choice per pair of kind and zub: two kinds with three zubs each make six and open the
      // sheet, while one kind with one zub is created at once.
      const choices = kinds.flatMap(({ type, zubs }) => zubs.map((zub) => ({ zubID: zub.ID, type })))
      const choice =
        choices.length === 1 ? choices[0] : await answerOf<CreateChoice>(dialogs.open(CreateSheet, { kinds }))
      if (choice) await bar().create?.createItem(choice.zubID, choice.type)
    },
  }
}
