/*
 * Sends changes of attachments to the server and rejects when it doesn't accept them. Neither
 * method touches the records passed in, so the caller updates its own list afterwards.
 */
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import type { UploadSubject } from '../uploads/uploadWire'
import type { AttachmentPool, AttachmentRecord, AttachmentSort } from './attachmentRecord'

export const attachmentsApi = {
  async sort(pool: AttachmentPool, sort: AttachmentSort): Promise<void> {
    ensureNotRefused(await ajax('attachements/sort').post({ attachementPoolID: pool.ID, sort }))
  },

  async rename(record: AttachmentRecord, name: string, subject?: UploadSubject): Promise<void> {
    // Without a subject the three fields go out as empty texts, and the missing questID selects
    // the general address.
    const { objID, objType, dayID, questID, item } = subject ?? { objID: '', objType: '', dayID: '' }
    const body = { objID, objType, dayID, attachementID: record.ID, name }
    const request = questID
      ? ajax('checklist/attachement/rename').post({ ...body, item })
      : ajax('attachements/rename').post(body)
    ensureSuccess(await request)
  },
}
