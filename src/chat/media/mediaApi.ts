/*
 * Asks the server for the files and links shared in a chat, and turns its loosely typed answers
 * into lists with numeric times. Files come in pages of the caller's choosing, links all at once.
 * Both calls check that the answer holds its list before reading it.
 */
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { path } from '@/lib/path'
import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { htmlToText } from '@/ui/markup/inert'

interface Shared {
  createTime: number
}

export type SharedFile = AttachmentRecord & Shared & { createrID: number }
export type SharedLink = Shared & { url: string }

type WireFile = AttachmentRecord & { createTime?: WireNumber; createrID?: WireNumber }

/** The values of the request's `types`. */
export type FileKind = 'image,video' | 'attachement'

/** What has been shared in a chat. */
export const mediaApi = {
  async getAttachments(chatID: number, kind: FileKind, offset: number, limit: number): Promise<SharedFile[]> {
    // `types` is added outside the `path` template, so the comma in 'image,video' goes out as
    // written.
    const answer = await ajax<{ chatAttachments?: WireList<WireFile> }>(
      `${path`chat/${chatID}/attachments?limit=${limit}&offset=${offset}`}&types=${kind}`,
    ).get()
    // The converted fields must follow the spread, or the raw wire values would overwrite them.
    return toList(ensureHolds(answer, 'chatAttachments').chatAttachments).map((file) => ({
      ...file,
      createTime: toNumber(file.createTime),
      createrID: toNumber(file.createrID),
    }))
  },

  /** All of them, the newest first. */
  async getLinks(chatID: number): Promise<SharedLink[]> {
    const answer = await ajax<{ chatLinks?: WireList<{ url?: string; createTime?: WireNumber }> }>(
      path`chat/${chatID}/links`,
    ).get()
    // The reversal gives newest first only as long as the server lists the oldest first; the times
    // are not compared.
    return toList(ensureHolds(answer, 'chatLinks').chatLinks)
      .map(({ url, createTime }) => ({
        url: htmlToText(url ?? '').trim(),
        createTime: toNumber(createTime),
      }))
      .reverse()
  },
}
