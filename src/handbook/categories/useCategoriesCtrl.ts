import { computed, proxyRefs, ref } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { handbookCategories, type HandbookCategoryRecord } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { toCategoryRequest, type CategoryForm } from './categoryForm'
import CategorySheet from './CategorySheet.vue'
import NewCategorySheet from './NewCategorySheet.vue'

const change = (action: string, body: object) =>
  ajax(`handbook/${action}`)
    .post(body)
    .then(ensureNotRefused)
    .then(() => handbookCategories.refresh())

async function askToDelete(name: string): Promise<boolean> {
  const dialog = confirmModal.open({
    headline: t('Confirmation', 'handbook'),
    description: [
      { content: name, style: { color: 'var(--color-danger)', fontWeight: 'var(--weight-bold)' } },
      { content: t('Really delete this category?', 'handbook'), style: { color: 'var(--color-text)' } },
      { content: t('Potential contents of the category will be moved to the parent category.', 'handbook') },
    ],
    buttons: [
      { id: 'cancel', text: t('Cancel', 'poll') },
      { id: 'delete', text: t('Delete', 'poll'), variant: 'primary' },
    ],
  })
  return (await unlessDismissed(dialog))?.id === 'delete'
}

/** The category trees that the member may change. */
export function useCategoriesCtrl(startID = 0) {
  void handbookCategories.refresh()
  const categoryTree = computed(() =>
    user
      .getSortedZubs()
      .filter(({ ID }) => rights.hasAccess(ID, 'handbook', 'category'))
      .flatMap(({ ID }) => handbookCategories.get(ID) ?? []),
  )
  const selectedID = ref(startID)
  const path = computed(() => {
    const asked = handbookCategories.getPath(selectedID.value)
    return asked && categoryTree.value.some(({ ID }) => ID === asked[0]?.ID)
      ? asked
      : categoryTree.value.slice(0, 1)
  })

  function add({ ID: parentID, zubID }: HandbookCategoryRecord): void {
    const save = (name: string, defaultTemplateID: number | null) =>
      change('createCategory', { name, parentID, defaultTemplateID })
    dialogs.open(NewCategorySheet, { zubId: zubID, save })
  }

  function edit(): void {
    const edited = path.value
    const save = (form: CategoryForm) => change('changeCategory', toCategoryRequest(edited, form))
    dialogs.open(CategorySheet, { path: edited, save })
  }

  const remove = useAction(async ({ ID: categoryID, name }: HandbookCategoryRecord) => {
    const parentID = path.value.at(-2)?.ID ?? 0
    if (!(await askToDelete(name))) return
    await change('deleteCategory', { categoryID })
    selectedID.value = parentID
  })

  return proxyRefs({
    categoryTree,
    selectedID,
    path,
    selected: computed(() => path.value.at(-1)),
    add,
    edit,
    remove: remove.run,
  })
}
