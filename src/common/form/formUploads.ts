import { shallowRef } from 'vue'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { uploads } from '../uploads/uploads'
import type { UploadSubject } from '../uploads/uploadWire'

/** A form's files: those that the member adds, and those of the item, template or draft that fills it. */
export function createFormUploads(base: string, subject: UploadSubject) {
  const uploadApi = shallowRef(uploads.getApi(base, subject))
  /** Whatever a new form lists reaches its item only through a ticket. */
  let hasBorrowedFiles = true

  return {
    uploadApi,

    /**
     * Goes on with the files of a stored item, and with what the member has added. `isBorrowed` marks a template or
     * a draft, whose files reach the new item only through a ticket.
     */
    adopt: (subject: UploadSubject, files: readonly AttachmentRecord[], isBorrowed: boolean): void => {
      const former = uploadApi.value
      if (former.leavesOut(files)) return
      uploadApi.value = uploads.getApi(base, subject)
      uploadApi.value.setUploaded(files, isBorrowed)
      former.handOverTo(uploadApi.value)
      hasBorrowedFiles = isBorrowed
    },

    /** Gives the ticket by which a save attaches the files. */
    prepareFiles: async (isDraft: boolean): Promise<string | null | undefined> => {
      const { uploaded, isComplete, getTicket, failed } = uploadApi.value
      if (!isDraft && !isComplete()) {
        // What the form attaches by itself may have cost the ticket, so that the files are on their way again.
        await getTicket()
        if (!isComplete() && failed[0]) throw failed[0].failure
      }
      return uploaded.length && (isDraft || hasBorrowedFiles) ? getTicket() : uploadApi.value.ticket
    },
  }
}
