/*
 * Runs a paged list of templates whose filters start a new search whenever they change. Requests
 * may overlap, so each takes a number from `latest`, and `oldest` decides whether its answer may
 * still change the list. Category names and paths come from the shared trees together with those
 * that the pages bring along. Choosing or creating only builds the answer for the caller, while
 * deleting asks first and then reloads from the first page.
 */
import { computed, onScopeDispose, proxyRefs, reactive, ref, shallowRef, watch } from 'vue'
import { nodeLook, type TreeService } from '@/common/pickers/trees/treeKinds'
import { templateCategories } from '@/core/reference/templateCategories'
import { pathIn, type Forest } from '@/core/reference/tree'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { alert } from '@/shell/screen/alert'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { ifGone } from '../../sending/ifGone'
import { useItemAction } from '../../item/useItemAction'
import { hasTemplateRight, templatesEnabled } from '../kinds'
import type { TemplateRecord } from '../templateRecord'
import { deleteTemplate, fetchTemplates, getTemplateByID, type TemplateOrder } from '../templatesApi'
import type { PickerAnswer, PickerProps } from './pickerRules'

const PAGE_SIZE = 10

export function useSelectTemplateModalCtrl({ type, options, zubID: startZubID, category }: PickerProps) {
  const offeredZubs = zubs.getArray().filter(({ ID }) => templatesEnabled(type, ID))
  // A member's single zub is taken even if it has no templates enabled. With more zubs, one is
  // fixed only if it alone offers templates.
  const candidates = zubs.getArray().length === 1 ? zubs.getArray() : offeredZubs
  const onlyZubID = candidates.length === 1 ? candidates[0]?.ID : undefined

  /** The category is the one that the member, or the caller, has chosen; without one the zub's root is sent. */
  const filters = reactive<{
    zubID: number
    categoryID: number | null
    search: string
    orderBy: TemplateOrder
  }>({
    zubID: onlyZubID ?? startZubID ?? 0,
    categoryID: category ?? null,
    search: '',
    orderBy: 'titleAsc',
  })
  const list = shallowRef<TemplateRecord[]>([])
  const externalTrees = shallowRef<Forest>(new Map())
  const state = reactive({ isLoading: true, hasFailed: false, showMore: false })
  const next = ref(0)
  let latest = 0
  /** What was asked for before that one was for other filters, or is older than what is on show. */
  let oldest = 0
  // Requests still on their way then have a number below `oldest`, so they change nothing and
  // raise no alert.
  onScopeDispose(() => (oldest = Infinity))

  // Later entries of a Map win, so the shared tree replaces an external one of the same zub.
  const trees = computed<Forest>(() => {
    const own = templateCategories.getAll(type, true).map((root) => [root.zubID, root] as const)
    return new Map([...externalTrees.value, ...own])
  })
  const categoryTree: TreeService = {
    get: (zubID) => trees.value.get(zubID),
    getPath: (ID) => pathIn(trees.value, ID),
  }
  // Undefined while the zub has no known tree; the request then sends null.
  const categoryID = () => filters.categoryID ?? trees.value.get(filters.zubID)?.ID

  // With `isAgain`, requests already under way stay valid. If 1 is loading and 2 asks again, an
  // answer to 1 is shown and later replaced by 2; if 2 comes first, 1 is dropped.
  async function fetchPage(first: number, isAgain = false): Promise<void> {
    const attempt = ++latest
    if (!isAgain) oldest = attempt
    Object.assign(state, { isLoading: true, hasFailed: false })
    // Without its categories the list is still of use.
    await templateCategories.load().catch(() => undefined)
    // Built after the wait for the categories, because the root's ID may be known only then.
    const page = await fetchTemplates(type, filters.zubID, {
      templateCategoryID: categoryID() ?? null,
      search: filters.search,
      count: PAGE_SIZE,
      first,
      orderBy: filters.orderBy,
      deliverRights: options.isEditing,
      editMode: options.isEditing,
      targetZubID: options.lockZub ? startZubID : undefined,
    }).catch(() => undefined)
    // A failed request counts only if it is the newest, since a later one may still succeed.
    if (attempt < oldest || (!page && attempt !== latest)) return

    oldest = attempt
    Object.assign(state, { isLoading: false, hasFailed: !page })
    if (page) {
      // The first page replaces the list and later ones are appended. It needs a new array, as a
      // shallow ref does not notice a push.
      list.value = first ? [...list.value, ...page.templates] : page.templates
      next.value = page.next
      state.showMore = page.showMore
      // Trees from earlier pages come last and so win over the new page's.
      externalTrees.value = new Map([...page.externalTrees, ...externalTrees.value])
    } else if (list.value.length) await alert(t('Error loading the templates', 'templates'))
  }

  const refresh = () => fetchPage(0)
  // Changes made together, such as zub and category in `chooseZub`, lead to one request. The
  // immediate run loads the first page.
  watch(filters, refresh, { immediate: true })
  /** For the member. What is on its way already counts, too. */
  const askAgain = () => fetchPage(0, state.isLoading)

  return proxyRefs({
    filters,
    list,
    state,
    categoryTree,
    askAgain,
    showMore: () => fetchPage(next.value),
    remove: useItemAction({
      ask: ({ title }: TemplateRecord) =>
        askToConfirm({
          headline: t('Delete %title', 'templates', { '%title': title }),
          text: t('Do you really want do delete this template?', 'templates'),
          confirm: t('Delete', 'templates'),
          cancel: t('Cancel', 'templates'),
          danger: true,
        }),
      send: (template): Promise<unknown> => deleteTemplate(type, template),
      findOut: ({ ID }) => ifGone(getTemplateByID(ID)),
      after: refresh,
    }).run,

    zubChoices: computed(() =>
      options.lockZub || offeredZubs.length < 2
        ? []
        : [
            { value: 0, label: t('All zubs', 'templates') },
            ...offeredZubs.map(({ ID, name }) => ({ value: ID, label: name })),
          ],
    ),
    /** A category belongs to one zub's tree. */
    chooseZub: (zubID: number) => Object.assign(filters, { zubID, categoryID: null }),

    /** "" for a root, which only stands for its zub. */
    getCategoryName(ID: number): string {
      // The path ends with the category itself; level 1 is the root.
      const node = categoryTree.getPath(ID)?.at(-1)
      return node && node.level > 1 ? node.name : ''
    },
    /** The chosen category with those above it; "" for none. */
    categoryPath: computed(() => nodeLook(categoryTree, filters.categoryID ?? 0).fullName),

    userCanCreateTpl: computed(
      () => !options.cannotCreate && filters.zubID > 0 && hasTemplateRight(type, 'write', filters.zubID),
    ),

    // The zub is named only if there was no choice of one. The category may be the root of the
    // filtered zub.
    useTemplate: (template: TemplateRecord): PickerAnswer => ({
      template,
      zubID: onlyZubID,
      cat: categoryID(),
    }),
    // Takes the zub from the filters, which `userCanCreateTpl` requires to be above 0.
    createTemplate: (): PickerAnswer => ({
      template: null,
      createTemplate: true,
      zubID: filters.zubID,
      cat: categoryID(),
    }),
  })
}
