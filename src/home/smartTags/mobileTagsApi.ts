/*
 * Sends the smart tag requests, all of them through `post`, which turns a refusal into a
 * rejection. Calls that answer with a tag convert it by `toSmartTag`. Linking, unlinking and
 * resetting hand back the raw answer, so the caller has to read the tag again to see their effect.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, RefusedError } from '@/core/http/answers'
import { toList } from '@/lib/wire'
import { toSmartTag, type LinkKind, type SmartTagRecord, type TagInfo, type WireSmartTag } from './tagRecord'

const post = <Answer>(endpoint: string, body?: object) =>
  ajax<Answer>(`mobileTags/${endpoint}`).post(body).then(ensureNotRefused)

/**
 * Names the tag both by its record ID and by the type and code under which it was opened.
 */
const naming = ({ ID }: SmartTagRecord, { type, code }: TagInfo) => ({
  tagID: ID,
  tagCode: code,
  tagType: type,
})

/** A refusal rejects. */
export const mobileTagsApi = {
  get: (info: TagInfo) =>
    post<WireSmartTag>('get', info).then((tag) =>
      toSmartTag(ensureHolds(tag, 'ID', 'code', 'currentUserRights')),
    ),

  setZubID: (tag: SmartTagRecord, info: TagInfo, zubID: number) =>
    post<WireSmartTag>('setZubID', { zubID, ...naming(tag, info) }).then(toSmartTag),

  addMetaObject: (tag: SmartTagRecord, info: TagInfo, objType: LinkKind, objID: number) =>
    post('addMetaObject', { zubID: tag.zubID, ...naming(tag, info), objType, objID }),

  deleteMetaObject: ({ ID }: SmartTagRecord, objType: LinkKind, objID: number) =>
    post('deleteMetaObject', { tagID: ID, objType, objID }),

  resetTag: ({ ID }: SmartTagRecord) => post('resetTag', { tagID: ID }),

  createEmpty: () => post<WireSmartTag>('createEmpty').then(toSmartTag),

  /** One new empty tag of the zub. */
  async createTag(zubID: number): Promise<SmartTagRecord> {
    const body = { zubID, createEmpty: 1 }
    const answer = await post<{ tags?: Record<number, WireSmartTag[]> }>('createTags', body)
    // The tags come grouped by zub. If there is no list for this zub, or its last tag has no code,
    // nothing could be written onto an NFC tag, so the answer counts as a refusal.
    const tag = toList(answer.tags?.[zubID]).at(-1)
    if (!tag?.code) throw new RefusedError(answer)
    return toSmartTag(tag)
  },
}
