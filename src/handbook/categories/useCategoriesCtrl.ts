/*
 * Lets a member add, edit and delete categories in the trees for which they have the category
 * right. The selected path drives everything: a new category goes below the selected one, and
 * editing and deletion act on the path's last entry. Each change is posted, checked for a refusal
 * and followed by a refresh of the shared category list, from which the trees are built.
 */
import { proxyRefs } from 'vue'
import { listBelow, listedByName } from '@/common/sending/listedByName'
import { ifPruned } from '@/common/sending/ifGone'
import { readPathAgain } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { useManagedTrees } from '@/common/trees/useManagedTrees'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { toCategoryForm, toCategoryRequest, type CategoryForm, type NewCategory } from './categoryForm'
import CategorySheet from './CategorySheet.vue'
import NewCategorySheet from './NewCategorySheet.vue'

/**
 * The refresh is part of the promise, so callers go on only when the list has been read again. A
 * refusal rejects before that and leaves the list as it was.
 */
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

interface Removal {
  ID: number
  name: string
  parentID: number
}

/** The category trees that the member may change. */
export function useCategoriesCtrl(startID = 0) {
  const trees = useManagedTrees(
    handbookCategories,
    (zubID) => rights.hasAccess(zubID, 'handbook', 'category'),
    startID,
  )
  const { path, selected, selectedID } = trees

  function add(): void {
    const parent = selected.value
    if (!parent) return
    const sending = (entered: NewCategory) =>
      listedByName({
        list: () => listBelow(handbookCategories, parent.ID),
        save(ID) {
          const named = { ...entered, name: entered.name.trim() }
          // An ID with a stored path turns the save into a change: the entered name and template
          // replace those in the form, and its other settings go back as stored. Without a form,
          // the category is created below the parent.
          const stored = handbookCategories.getPath(ID ?? 0)
          const form = stored && toCategoryForm(stored)
          return form
            ? change('changeCategory', toCategoryRequest(stored, { ...form, ...named }))
            : change('createCategory', { ...named, parentID: parent.ID })
        },
      })
    dialogs.open(NewCategorySheet, { zubId: parent.zubID, sending })
  }

  function edit(): void {
    // Each read replaces this path, and save builds its request from the latest one, because the
    // category's ID and its parent are taken from there.
    let edited = path.value
    async function read(): Promise<CategoryForm | undefined> {
      edited = await readPathAgain(handbookCategories, edited.at(-1)?.ID ?? 0)
      return toCategoryForm(edited)
    }
    const save = (form: CategoryForm) => change('changeCategory', toCategoryRequest(edited, form))
    dialogs.open(CategorySheet, { path: edited, read, save })
  }

  const removal = useItemAction({
    ask: ({ name }: Removal) => askToDelete(name),
    send: ({ ID }): Promise<unknown> => change('deleteCategory', { categoryID: ID }),
    findOut: ({ ID }) => ifPruned(handbookCategories, ID),
    // The deleted category cannot stay selected, so its parent takes over.
    after: ({ parentID }) => (selectedID.value = parentID),
  })
  async function remove(): Promise<void> {
    // A root alone fills just the first place: [root] gives a parent but no category, so a root is
    // never deleted here.
    const [parent, category] = path.value.slice(-2)
    if (parent && category) await removal.run({ ID: category.ID, name: category.name, parentID: parent.ID })
  }

  return proxyRefs({ roots: trees.roots, path, selectedID, add, edit, remove })
}
