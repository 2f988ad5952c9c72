/*
 * Sends a type's save or deletion to the endpoints of its kind and then reloads the tree. Both
 * exported calls share `write`, so their promises also cover the reload.
 */
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import type { EditorKind } from './editorKinds'
import type { TypeDraft } from './typeDraft'
import { typePayload } from './typePayload'

/** Resolves once the tree shows the change, on every screen. */
async function write({ base, toolTree, tree }: EditorKind, action: 'save' | 'deleteType', body: object) {
  const query = toolTree ? path`?key=${toolTree.key}` : ''
  // The answer is checked before the refresh, and a failed request rejects without reloading.
  ensureNotRefused(await ajax(`${base}/${action}${query}`).post(body))
  await tree.refresh()
}

export function saveType(kind: EditorKind, draft: TypeDraft): Promise<void> {
  return write(kind, 'save', typePayload(draft, kind.toolTree?.key))
}

export function deleteType(kind: EditorKind, typeID: number, recursive: boolean): Promise<void> {
  return write(kind, 'deleteType', { typeID, recursive, key: kind.toolTree?.key })
}
