import { errorHandler } from '@/core/errors/errorHandler'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { isRecord, toNumber } from '@/lib/wire'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import type { CreatedItem, FieldMeta } from './fieldRecord'

/** The item in the answer to a create form's save. */
export function createdItemOf(answer: unknown, type: string): CreatedItem | undefined {
  if (!isRecord(answer)) return undefined
  const { event, handover, news, idea, article } = answer
  if (isRecord(event)) return { taskID: toNumber(event.taskID), dayID: toNumber(event.dayID), type }
  const post = [handover, news, idea, article].find(isRecord)
  return post && { ID: toNumber(post.ID), type }
}

/** The paths of the screens that have given way to a create form, and will be returned to. */
const waiting = new Set<string>()

export const isWaitingForPost = (path: string): boolean => waiting.has(path)

/**
 * Opens the create form of a "post" field's kind, and returns to the present address once that has been saved.
 * The asking screen is gone meanwhile, so the new item reaches its successor through the address.
 */
export async function createPost(meta: FieldMeta): Promise<CreatedItem | undefined> {
  const { type = '' } = meta
  const { path, query } = router.currentRoute.value
  const infos = { ...meta, zubID: toNumber(meta.zubID) || undefined, type: type.toUpperCase() }
  const intent = quivoraIntent.create(`create_${type}`, infos)
  waiting.add(path)
  if (!quivoraIntent.handle(intent)) {
    intent.reject('unhandled')
    errorHandler.errorMessage(new Error(`No form creates a "${type}"`))
  }

  const item = createdItemOf(await intent.promise.catch(() => undefined), type)
  waiting.delete(path)
  if (!item) return undefined
  const intentCreatedID = 'ID' in item ? item.ID : item.taskID
  const address = { path, query: { ...query, intentCreatedID, intentCreatedType: type } }
  // The form that was opened gives way, too, unless the member has stepped back from it meanwhile.
  await appHistory.leaveTo(address, router.currentRoute.value.path === path ? 1 : 2)
  return item
}
