/*
 * Keeps the selection in a type tree and offers the actions on it. The one piece of state held
 * here is selectedID; breadcrumbs, the selected node and the shown draft are computed from it and
 * the tree, so they follow both. Edit, add and move open dialogs with data taken from the current
 * path, while deletion asks first, sends, and then moves the selection to the parent.
 */
import { computed, proxyRefs, ref } from 'vue'
import { ifPruned } from '@/common/sending/ifGone'
import { useItemAction } from '@/common/item/useItemAction'
import { useLoad } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { dialogs } from '@/ui/dialogs/dialogs'
import { editableRoots, type EditorKind } from '../editorKinds'
import { buildDraft, draftOfPath } from '../typeDraft'
import { deleteType } from '../typesApi'
import MoveTypeSheet from './MoveTypeSheet.vue'
import TypeFormDialog from './TypeFormDialog.vue'

interface Removal {
  ID: number
  hasSubtypes: boolean
  parentID: number
}

/** The controller of every type editor. What is shown follows the tree, which each write refreshes. */
export function useTypesCtrl(kind: EditorKind) {
  const { tree, langDomain } = kind
  const load = useLoad(async () => {
    // A tree that is already resolved is refreshed, so opening an editor again does not keep
    // showing old types.
    await (tree.isResolved ? tree.refresh() : tree.load())
  })

  const typeTree = computed(() => editableRoots(kind))
  const selectedID = ref(0)
  // If the tree has no path for the ID, the first editable root stands in; with no roots at all
  // the path is empty and selected is undefined.
  const breadcrumbs = computed(() => tree.getPath(selectedID.value) ?? typeTree.value.slice(0, 1))
  const selected = computed(() => breadcrumbs.value.at(-1))
  // Tool fields depend on the hotel of the selected node, with 0 when nothing is selected. Kinds
  // without a toolTree give undefined.
  const fields = () => kind.toolTree?.fieldsIn(selected.value?.zubID ?? 0)
  const currentDraft = () => draftOfPath(breadcrumbs.value, fields())

  // Deleting with subtypes is offered just where there are some. Any button other than the two
  // deleting ones answers undefined.
  async function askHowToDelete(hasSubtypes: boolean): Promise<'delete' | 'deleteRecursive' | undefined> {
    const recursively: ConfirmButton = {
      id: 'deleteRecursive',
      text: t('Also delete subtypes', langDomain),
      variant: 'danger',
    }
    const { id } = await confirmModal.open({
      headline: kind.texts.deleteModalHeadline,
      text: t(
        'Do you want to delete this type for everyone? Subtypes will be moved to parent type.',
        langDomain,
      ),
      buttons: [
        { id: 'cancel', text: t('Cancel', langDomain) },
        { id: 'delete', text: t('Delete', langDomain), variant: 'danger' },
        ...(hasSubtypes ? [recursively] : []),
      ],
    }).result
    return id === 'delete' || id === 'deleteRecursive' ? id : undefined
  }

  const deletion = useItemAction({
    ask: ({ hasSubtypes }: Removal) => askHowToDelete(hasSubtypes),
    send: ({ ID }, choice): Promise<unknown> => deleteType(kind, ID, choice === 'deleteRecursive'),
    findOut: ({ ID }) => ifPruned(tree, ID),
    // The deleted ID no longer has a path, so the selection moves to the parent rather than
    // falling back to the first root.
    after: ({ parentID }) => (selectedID.value = parentID),
  })
  async function deleteTypes(): Promise<void> {
    // The last two steps of the path are the parent and the type: A, B, C gives B and C. A root
    // has a path of one, which leaves type undefined, so a root is not deleted.
    const [parent, type] = breadcrumbs.value.slice(-2)
    if (parent && type)
      await deletion.run({ ID: type.ID, hasSubtypes: type.children.length > 0, parentID: parent.ID })
  }

  return proxyRefs({
    load,
    typeTree,
    selectedID,
    selected,
    breadcrumbs,
    shownDraft: computed(currentDraft),
    deleteTypes,

    edit: () =>
      dialogs.open(TypeFormDialog, { kind, start: currentDraft(), title: t('Edit type', langDomain) }),
    add() {
      // The new type's draft is built from the path of the selected node, which becomes its
      // parent.
      const title = t('Add sub type to %typeName', langDomain, { '%typeName': selected.value?.name ?? '' })
      dialogs.open(TypeFormDialog, { kind, start: buildDraft(breadcrumbs.value, undefined, fields()), title })
    },
    move() {
      // Directly below the root, root and parent are the same node. A root itself has no parent
      // here and cannot be moved.
      const [root] = breadcrumbs.value
      const [parent, type] = breadcrumbs.value.slice(-2)
      if (root && parent && type) dialogs.open(MoveTypeSheet, { kind, root, type, parent })
    },
  })
}
