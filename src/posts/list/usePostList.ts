/*
 * Sets up what the screen of one kind of post works with: the paged list, its bar, the selection
 * with its bulk actions, and the screen's title and menu. The list comes first, because everything
 * after it reads its items or filters. Bar, title and menu are given as computed values or
 * functions, so they follow later changes of the filters. The kind is fixed for the lifetime of a
 * call.
 */
import { FileSpreadsheet, LayoutTemplate, SquareCheckBig, Tags } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { manageTemplates } from '@/common/templates/manageTemplates'
import { templates } from '@/common/templates/templates'
import { router } from '@/core/navigation/router'
import { apiPartners } from '@/core/reference/apiPartners'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { t, tKey } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { getItemURL } from '@/shell/items/itemUrl'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import { useSelection } from '@/shell/list/selection/useSelection'
import { useList } from '@/shell/list/useList'
import { sortListService } from '@/shell/list/vocabulary/sortListService'
import { fromName } from '@/shell/members/memberLookup'
import { routeExists } from '@/shell/screen/routeExists'
import { useScreen } from '@/shell/screen/useScreen'
import { dialogs } from '@/ui/dialogs/dialogs'
import { ideaCategories, useIdeaCategories } from '../ideas/ideaCategories'
import { categoryManager } from '../ideas/categories/categoryManager'
import IdeasExportSheet from '../ideas/export/IdeasExportSheet.vue'
import { postKindName, postKinds, type PostKind } from '../post/postKinds'
import type { PostRecord } from '../post/postRecord'
import { postsIn, type PostListingAnswer } from '../post/postsApi'
import { postFilterFields } from './filterFields'
import { postLists } from './listKinds'
import { adjustPostFilters, userKeyOf } from './listRules'
import { useBulkActions } from './useBulkActions'

/** The controller of all three lists of posts. */
export function usePostList(kind: PostKind) {
  const { base, path, product, searchType } = postKinds[kind]
  const { icon, module, styleModule, texts, sorts, searchCaption, periodForm } = postLists[kind]
  // The kind does not change within a call, so this composable can be used conditionally.
  if (kind === 'idea') useIdeaCategories()
  if (kind === 'handover') void apiPartners.load().catch(() => undefined)

  // A change of filters passes through the adjusting rules, which may answer with further changes,
  // such as dropping a category along with its zub.
  const list = useList<PostRecord, PostListingAnswer>({
    path,
    defaults: { filter: '/mine', sort: 'lastAction' },
    adjust: adjustPostFilters(kind),
    periodForm,
    url: `${base}.json`,
    entries: (answer) => postsIn(kind, answer),
    itemOf: (post) => post,
    search: { type: searchType },
    open: (post) => router.push(getItemURL(post)),
    savedFilters: { module },
    listStyle: { module: styleModule, fallback: 'normal' },
  })

  // Selectable are the entries that the list holds at the moment, by their ID.
  const selection = useSelection(() => list.items.map(({ ID }) => ID))
  const bulk = useBulkActions(kind, selection, {
    // The prefix also covers the narrower archives such as "/myArchive/byMe", so these offer
    // unarchiving too.
    isArchive: () => list.filters.filter?.startsWith('/myArchive') ?? false,
    reload: list.refresh,
  })

  // Shared by the check for the route and the navigation, so that a zub is offered only if the
  // path opened for it exists.
  const createRoute = (zubID: number) => `${path}/create/${zubID}`
  // A zub is offered for creating a post only if it has the product, the member may write there
  // and the route exists.
  const bar = computed((): BarConfig => ({
    filters: postFilterFields(kind, list.filters),
    sorts: sortListService.transformSortListForDropdown(sorts, texts),
    create: {
      kinds: [
        {
          label: postKindName(kind),
          icon,
          zubs: user
            .getSortedZubs()
            .filter(
              ({ ID, products }) =>
                products.includes(product) &&
                rights.hasAccess(ID, kind, 'write') &&
                routeExists(createRoute(ID)),
            ),
        },
      ],
      createItem: (zubID) => router.push(createRoute(zubID)),
    },
  }))

  // The most specific fact wins: a search, then the chosen member, then the owner filter. With
  // userID "5" and no search, the name of member 5 is shown, whatever the filter says.
  function subTitle(): string | undefined {
    const { search, filter } = list.filters
    if (search) return `${searchCaption()} "${search}"`
    const userID = toNumber(list.filters[userKeyOf(kind)])
    return userID ? fromName(userID) : filter && tKey(filter, 'header')
  }

  const ideaActions = () => [
    categoryManager.zubs().length > 0 && {
      label: t('Manage categories', 'ideas'),
      icon: Tags,
      // Opens with the zub that is being filtered by. The categories are read again only if the
      // dialog reports a truthy result.
      run: async () => {
        // The categories on show are merely out of date when this fails.
        if (await categoryManager.open(toNumber(list.filters.zubID)))
          await ideaCategories.refresh().catch(() => undefined)
      },
    },
    user.getSortedZubs()[0]?.products.includes('ideasExport') && {
      label: t('Export ideas', 'ideas'),
      icon: FileSpreadsheet,
      // The filters are read when the entry is tapped, so the export starts from what the list
      // shows then.
      run: () => dialogs.open(IdeasExportSheet, { filters: list.filters }),
    },
  ]

  // Passed as a function, so that the menu can follow the list: selecting is offered only while
  // there are entries, and managing templates depends on the zub in the filter.
  useScreen(() => ({
    title: postKindName(kind, 2),
    subTitle: subTitle(),
    menu: [
      list.items.length > 0 && {
        label: t('Select entries', 'handover'),
        icon: SquareCheckBig,
        run: selection.start,
      },
      templates.canManageTemplates(kind, toNumber(list.filters.zubID)) && {
        label: t('Manage templates', 'templates'),
        icon: LayoutTemplate,
        run: () => manageTemplates(kind),
      },
      ...(kind === 'idea' ? ideaActions() : []),
    ],
  }))

  return proxyRefs({ list, bar, selection, bulk })
}
