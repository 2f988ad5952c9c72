import type { InputState, LeftInput } from './leftForms'

/** An earlier version has kept only the fields that the member had changed, and some of them as a part. */
function fromEntries(fields: object, part: { quests?: unknown; type?: string; files?: object } = {}) {
  const entered = {
    ...fields,
    ...(Array.isArray(part) && { customFields: part }),
    ...(part.type && { type: part.type }),
  }
  const before = Object.fromEntries(Object.keys(entered).map((name) => [name, null]))
  const state: InputState = { fields: entered, before, isPart: true }
  return { state, part: part.quests ? { checklist: part } : (part.files ?? part) }
}

/** What the phone has written down, also in an earlier version. */
export function readLeft({ fields, ...stored }: LeftInput & { fields?: object }): LeftInput {
  if ('picture' in stored) return { ...stored, kind: 'picture' }
  if (!('address' in stored)) return { ...stored, kind: 'words' }
  const left = { ...stored, ...(fields && fromEntries(fields, stored.part)) }
  if (!left.state) return { ...left, kind: 'words' }
  const kind = ['files', 'thread'].includes(stored.kind) ? stored.kind : 'form'
  return { ...left, kind, part: Object.keys(left.part ?? {}).length ? left.part : undefined }
}
