import { unsentList } from '@/common/unsent/unsentList'
import type { FollowingStep } from '@/common/unsent/followingSteps'
import { errorHandler } from '@/core/errors/errorHandler'
import { isRecord, toNumber } from '@/lib/wire'
import { quivoraIntent, type IntentInfos } from '@/shell/intents/quivoraIntent'
import type { CreatedItem, FieldMeta } from './fieldRecord'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    createdFor?: CreatedFor
  }
}

/** The "post" field that has asked for an entry of that type: its form's ID and its name. */
interface CreatedFor {
  ID: string
  type: string
}

/** The item in the answer to a create form's save. */
export function createdItemOf(answer: unknown, type: string): CreatedItem | undefined {
  if (!isRecord(answer)) return undefined
  const { event, handover, news, idea, article } = answer
  if (isRecord(event)) return { taskID: toNumber(event.taskID), dayID: toNumber(event.dayID), type }
  const post = [handover, news, idea, article].find(isRecord)
  return post && { ID: toNumber(post.ID), type }
}

/** What has been created for "post" fields. It waits on the phone until the field is on show. */
export const createdItems = unsentList<{ ID: string; item: CreatedItem }>('createdItems')

export const noteCreatedItem: FollowingStep<CreatedFor> = {
  async run({ ID, type }, answer) {
    const item = createdItemOf(answer, type)
    if (item) await createdItems.add({ ID, item }, { isUrgent: true })
  },
}

/**
 * Opens the create form of a "post" field's kind, which leads back here. `asked` is what follows once that is saved. Says whether
 * there is one.
 */
export function createPost(meta: FieldMeta, asked: IntentInfos): boolean {
  const { type = '' } = meta
  const zubID = toNumber(meta.zubID) || undefined
  const infos = { ...meta, ...asked, zubID, type: type.toUpperCase(), preventOpening: true }
  const intent = quivoraIntent.create(`create_${type}`, infos)
  if (quivoraIntent.handle(intent)) return true
  intent.reject('unhandled')
  errorHandler.errorMessage(new Error(`No form creates a "${type}"`))
  return false
}
