import { proxyRefs } from 'vue'
import { useManagedTrees } from '@/common/trees/useManagedTrees'
import { useAction } from '@/core/errors/useAction'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { dialogs } from '@/ui/dialogs/dialogs'
import { toCategoryRequest, type CategoryForm } from './categoryForm'
import CategorySheet from './CategorySheet.vue'
import NewCategorySheet from './NewCategorySheet.vue'

const change = (action: string, body: object) =>
  ajax(`handbook/${action}`)
    .post(body)
    .then(ensureNotRefused)
    .then(() => handbookCategories.refresh())

/** The category trees that the member may change. */
export function useCategoriesCtrl(startID = 0) {
  const trees = useManagedTrees(
    handbookCategories,
    (zubID) => rights.hasAccess(zubID, 'handbook', 'category'),
    startID,
  )
  const { path, selected, selectedID } = trees

  function add(): void {
    const parentID = selected.value?.ID
    const save = (name: string) => change('createCategory', { name, parentID, defaultTemplateID: null })
    dialogs.open(NewCategorySheet, { save })
  }

  function edit(): void {
    const edited = path.value
    const save = (form: CategoryForm) => change('changeCategory', toCategoryRequest(edited, form))
    dialogs.open(CategorySheet, { path: edited, save })
  }

  const remove = useAction(async () => {
    const [parent, category] = path.value.slice(-2)
    if (!parent || !category) return
    const isSure = await askToConfirm({
      headline: t('Delete "%title"?', 'handbook', { '%title': category.name }),
      text: t('Potential contents of the category will be moved to the parent category.', 'handbook'),
      confirm: t('Delete', 'poll'),
      danger: true,
    })
    if (!isSure) return
    await change('deleteCategory', { categoryID: category.ID })
    selectedID.value = parent.ID
  })

  return proxyRefs({ roots: trees.roots, path, selectedID, add, edit, remove: () => remove.run() })
}
