import { FolderTree } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { POSITION_KEYS } from '@/core/navigation/listPosition'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { capitalised } from '@/i18n/capitalised'
import { t, tKey } from '@/i18n/lang'
import { parseId, toFlag } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import { without } from '@/shell/list/filters/filters'
import { useList } from '@/shell/list/useList'
import { routeExists } from '@/shell/screen/routeExists'
import { useScreen } from '@/shell/screen/useScreen'
import { dialogs } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { handbookFilters, handbookSorts } from './handbookBar'
import {
  entriesOf,
  handbooksOfMember,
  zubEntries,
  type HandbookAnswer,
  type HandbookEntry,
} from './handbookEntry'

const CategoriesDialog = lazyDialog(() => import('../categories/CategoriesDialog.vue'))

const ARTICLES = 4

const handbookName = () => capitalised(tKey(zubGlobals.zub?.wording?.handbook ?? 'Handbook', 'handbook'))

/** The handbook by categories, and its search. */
export function useHandbooksCtrl() {
  const handbooks = computed(handbooksOfMember)
  const isTopLevel = () =>
    handbooks.value.length > 1 && !routeParams.get('categoryID') && !routeParams.get('search')

  let isInHelpZub = false

  const list = useList<HandbookEntry, HandbookAnswer>({
    path: '/handbooks',
    idKeys: ['entryKey'],
    noSingleItem: true,
    historyKeys: ['categoryID'],
    url: 'handbook.json',
    // Without the position, so that a category is found in the store wherever the member left it.
    query: (params) => ({ categoryID: handbooks.value[0]?.rootID, ...without(params, POSITION_KEYS) }),
    // The names of what lies in a category come from the tree.
    ready: () => handbookCategories.load().catch(() => undefined),
    useStore: true,
    entries: (answer) => (isTopLevel() ? zubEntries() : entriesOf(answer)),
    search: { type: ARTICLES },
    savedFilters: { module: 'handbooks' },
    onSuccess({ current, isHelpZub }) {
      isInHelpZub = toFlag(isHelpZub)
      if (current?.ID && !isTopLevel()) disableNotifications('category', current.ID)
    },
    open: ({ article }) =>
      router.push({
        path: `/handbooks/detail/${article?.ID}`,
        query: isInHelpZub ? { isHelpZub: 'true' } : {},
      }),
  })

  const categoryID = computed(() => parseId(list.filters.categoryID))
  /** From the root down to the category that is shown. */
  const path = computed(() => (categoryID.value && handbookCategories.getPath(categoryID.value)) || [])
  const zubID = computed(() => path.value[0]?.zubID ?? zubGlobals.zub?.ID ?? 0)

  const bar = computed((): BarConfig => {
    const writable = handbooks.value.filter(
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

  useScreen(() => ({
    title: handbookName(),
    subTitle: list.filters.search
      ? `${t('Search', 'handbook')} "${list.filters.search}"`
      : path.value.at(-1)?.name,
    menu: [
      rights.hasSomeAccess('handbook', 'category') && {
        label: t('Manage categories', 'handbook'),
        icon: FolderTree,
        run: () => dialogs.open(CategoriesDialog, { catId: categoryID.value ?? undefined }),
      },
    ],
  }))

  return proxyRefs({
    list,
    bar,
    /** The way back up. A member of one zub knows the root by the screen's title. */
    trail: computed(() => {
      const above = path.value.slice(0, -1).map(({ ID, name }) => ({ ID: String(ID), name }))
      const start = { ID: undefined, name: handbookName() }
      return path.value.length ? [start, ...(handbooks.value.length > 1 ? above : above.slice(1))] : []
    }),
    open: (entry: HandbookEntry) =>
      entry.article ? list.showItem(entry) : list.setFilters({ categoryID: String(entry.ID) }),
  })
}
