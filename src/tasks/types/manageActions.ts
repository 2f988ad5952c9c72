/*
 * Builds the menu rows that open the type editor and, for a module, the data types. The editor's
 * component is fetched when its row is run.
 */
import { FolderTree, TextCursorInput } from 'lucide'
import { errorHandler } from '@/core/errors/errorHandler'
import { t } from '@/i18n/lang'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { dataTypes } from '../fields/dataTypes/dataTypes'
import { editableZubIDs, type EditorKind } from './editorKinds'

async function openTypeEditor(kind: EditorKind): Promise<void> {
  // The dynamic import can fail, for instance offline; the rejection reaches the catch in
  // manageActions.
  const { default: TypeEditorDialog } = await import('./editor/TypeEditorDialog.vue')
  dialogs.open(TypeEditorDialog, { kind })
}

/** A list's menu rows for a type tree and, with a `module`, for its data types. None without the right. */
export function manageActions(kind: EditorKind, module?: 'repair' | 'guest'): MenuAction[] {
  // The right in a single zub is enough, and it decides on the data types row too.
  if (!editableZubIDs(kind).length) return []
  const types = {
    label: kind.texts.modalHeader,
    icon: FolderTree,
    run: () => openTypeEditor(kind).catch(errorHandler.errorMessage),
  }
  if (!module) return [types]
  return [
    types,
    { label: t('Manage data types', 'asset'), icon: TextCursorInput, run: () => dataTypes.open({ module }) },
  ]
}
