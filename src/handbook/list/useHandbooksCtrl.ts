import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { POSITION_KEYS } from '@/core/navigation/listPosition'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { zubTitle } from '@/core/zubs/wording'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t } from '@/i18n/lang'
import { isSame } from '@/lib/collections/keepSame'
import { isRecord, parseId, toFlag } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import { without } from '@/shell/list/filters/filters'
import { useSelection } from '@/shell/list/selection/useSelection'
import { useList } from '@/shell/list/useList'
import { alert } from '@/shell/screen/alert'
import { routeExists } from '@/shell/screen/routeExists'
import { useScreen } from '@/shell/screen/useScreen'
import { absenceText } from '../article/articleAnswer'
import { handbookFilters, handbookSorts } from './handbookBar'
import {
  entriesOf,
  handbooksIn,
  toHandbookEntry,
  type HandbookAnswer,
  type HandbookEntry,
} from './handbookEntry'
import { helpHandbooks, ownHandbooks, toHandbooks, type Handbook } from './memberHandbooks'
import { useHandbookMenu } from './useHandbookMenu'
import { useMoveEntries } from './useMoveEntries'

const ARTICLES = 4

/** The handbook by categories, and its search. */
export function useHandbooksCtrl() {
  /** The server's word on which zubs have a handbook for the member. */
  const named = shallowRef<Handbook[]>([])
  const help = computed(helpHandbooks)
  const own = computed(() => {
    const handbooks = named.value.length ? named.value : ownHandbooks()
    return handbooks.filter(({ ID }) => !help.value.some((other) => other.ID === ID))
  })
  const all = computed(() => [...own.value, ...help.value])
  /** A member of one zub starts in its handbook, and finds the others below it. */
  const start = computed(() => own.value[0] ?? help.value.at(-1))
  const startsWithAll = () => own.value.length !== 1 && all.value.length > 1
  const isTopLevel = () => startsWithAll() && !routeParams.get('categoryID') && !routeParams.get('search')

  const list = useList<HandbookEntry, HandbookAnswer>({
    path: '/handbooks',
    idKeys: ['entryKey'],
    noSingleItem: true,
    historyKeys: ['categoryID'],
    defaults: { sortFirst: 'categoriesFirst' },
    // Whoever has only handbooks of others is led into the last of them.
    adjust: (next, previous) =>
      own.value.length || next.categoryID || previous.categoryID || next.search
        ? undefined
        : { categoryID: start.value?.rootID },
    url: 'handbook.json',
    // The list position is left out: the stored answer of a category is found by this request, wherever the member left
    // it.
    query: (params) => ({ categoryID: start.value?.rootID, ...without(params, POSITION_KEYS) }),
    storesAll: true,
    entries(answer) {
      if (answer.zubsWithHandbook) named.value = toHandbooks(answer.zubsWithHandbook)
      return isTopLevel() ? all.value.map(toHandbookEntry) : entriesOf(answer)
    },
    itemOf: ({ article }) => article,
    search: { type: ARTICLES },
    savedFilters: { module: 'handbooks' },
    onSuccess({ current }) {
      if (current?.ID && !isTopLevel() && !list.isFromBackground) disableNotifications('category', current.ID)
    },
    /** What the member may not see leads back to the start, which is then in a handbook that is open to them. */
    onLoadError(failure) {
      const open = isRecord(failure) ? handbooksIn(failure.data) : []
      if (!open.length) return
      const refused = start.value?.rootID
      named.value = open
      if (list.filters.categoryID) void list.setFilters({ categoryID: undefined })
      else if (start.value?.rootID !== refused) void list.pullDownAction()
    },
    open: ({ article }): Promise<unknown> =>
      router.push({
        path: `/handbooks/detail/${article?.ID}`,
        query: isInHelpZub() ? { isHelpZub: 'true' } : {},
      }),
  })

  // Once, and not with each refresh.
  watch(
    () => list.answers[0]?.info,
    (info) => {
      if (info === 'article_access_denied' || info === 'article_not_found')
        void alert(absenceText(info === 'article_not_found'), t('Information', 'handbook'))
    },
  )

  const isInHelpZub = () => toFlag(list.answers[0]?.isHelpZub)
  const categoryID = computed(() => parseId(list.filters.categoryID))
  /** From the root down to the category that is shown. */
  const path = computed(() => (categoryID.value && handbookCategories.getPath(categoryID.value)) || [])
  const zubID = computed(() => path.value[0]?.zubID ?? zubGlobals.zub?.ID ?? 0)
  const showCategory = (ID?: number) => list.setFilters({ categoryID: ID && String(ID) })

  // What the dialog in front of the list, or a colleague, has made of the categories.
  watch([() => handbookCategories.data, path], ([data, now], [before, shown]) => {
    if (!before.categories.size || isSame(data, before)) return
    const isGone = !now.length && shown.at(-1)?.ID === categoryID.value
    // Its articles are then found in the one above.
    void (isGone ? showCategory(shown.at(-2)?.ID) : list.refresh())
  })

  const selection = useSelection(() => list.items.map(({ entryKey }) => entryKey))
  // What is no longer in sight must not be moved along.
  watch(() => list.filters, selection.end)
  const zubOf = (entry: HandbookEntry) =>
    entry.article ? entry.article.zubID : handbookCategories.find(entry.ID)?.zubID
  const move = useMoveEntries(selection, {
    zubID() {
      const selected = list.items.filter(({ entryKey }) => selection.selectedItems.includes(entryKey))
      const zubIDs = new Set(selected.map((entry) => zubOf(entry) || zubID.value))
      return zubIDs.size > 1 ? undefined : ([...zubIDs][0] ?? zubID.value)
    },
    categoryID() {
      const { search, filter } = list.filters
      return search || filter ? null : (categoryID.value ?? start.value?.rootID ?? null)
    },
    show: showCategory,
  })

  const bar = computed((): BarConfig => {
    const writable = own.value.filter(
      ({ ID }) => rights.hasAccess(ID, 'handbook', 'write') && routeExists(`/handbooks/create/${ID}`),
    )
    return {
      filters: handbookFilters(),
      sorts: handbookSorts(),
      create: {
        kinds: writable.length ? [{ label: t('Create article', 'handbook'), zubs: writable }] : [],
        createItem: (ID) =>
          router.push({
            path: `/handbooks/create/${ID}`,
            query: ID === zubID.value && categoryID.value ? { categoryID: categoryID.value } : {},
          }),
      },
    }
  })

  const menu = useHandbookMenu({
    zubID: () => zubID.value,
    categoryID: () => categoryID.value,
    hasEntries: () => !isTopLevel() && !isInHelpZub() && list.items.length > 0,
    select: selection.start,
  })
  useScreen(() => ({
    title: zubTitle('handbook'),
    subTitle: list.filters.search
      ? `${t('Search', 'handbook')} "${list.filters.search}"`
      : path.value.at(-1)?.name,
    menu: menu.value,
  }))

  return proxyRefs({
    list,
    bar,
    selection,
    move,
    /** The way back up. A member of one handbook knows its root by the screen's title. */
    trail: computed(() => {
      if (list.filters.search) return []
      const above = path.value.slice(0, -1).map(({ ID, name }) => ({ ID: String(ID), name }))
      const top = { ID: undefined, name: zubTitle('handbook') }
      if (startsWithAll()) return categoryID.value ? [top, ...above] : []
      const isElsewhere = path.value[0] && path.value[0].ID !== start.value?.rootID
      return isElsewhere ? [top, ...above] : above.length ? [top, ...above.slice(1)] : []
    }),
    /** What a member of one handbook can read besides. */
    others: computed(() => {
      const { search, filter } = list.filters
      const isBelow = categoryID.value && categoryID.value !== start.value?.rootID
      return startsWithAll() || isBelow || search || filter ? [] : all.value.slice(1).map(toHandbookEntry)
    }),
    open(entry: HandbookEntry): void {
      if (selection.isActive) selection.toggleSelection(entry.entryKey)
      else void (entry.article ? list.showItem(entry) : showCategory(entry.ID))
    },
  })
}
