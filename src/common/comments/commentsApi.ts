import { markRaw, shallowReactive, shallowRef } from 'vue'
import { user } from '@/core/session/user'
import { createEventBus } from '@/lib/eventBus'
import { rootBus } from '@/lib/rootBus'
import { getItemURL } from '@/shell/items/itemUrl'
import { textOnOneLine } from '@/ui/markup/inert'
import { editorsApi } from '../editor/editorsApi'
import { moderationReportModal } from '../moderation/moderationModals'
import { uploads, type UploadApi } from '../uploads/uploads'
import type { CommentRecord, CommentSubject, WireCommentPool } from './commentRecord'
import { postComment, reportEntityOf, type CommentAnswer, type CommentWrite } from './commentWrites'
import { createHighlighting } from './highlighting'
import { createMessenger } from './messenger'
import { createThreads } from './threads'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** The member has seen a thread's new comments, up to `comment` or all of them. */
    commentRead: [reading: { api: object; allRead: boolean; comment?: CommentRecord }]
  }
}

/** The writes that succeeded. After each the owner reads its item again and hands over the new pool. */
export const COMMENT_CHANGES = [
  'commentCreated',
  'commentDeleted',
  'commentsOpened',
  'commentsClosed',
] as const

type CommentEvents = Record<(typeof COMMENT_CHANGES)[number], [answer: CommentAnswer]> & {
  commentError: [failure: unknown]
}

/** What an owner may set. */
interface CommentOptions {
  allowComment: boolean
  disableCommentForm?: boolean
  /** Gives each comment a reaction bar. */
  reactToComments?: boolean
  /** Uploaded pictures go into the text at once. */
  instaInsertMedia?: boolean
  /** Whether the item is gone. Its screen then closes by itself, and what was written can still be copied. */
  isGone?: () => boolean
  /** Its item is the same on any day. */
  isOnly?: boolean
  /** Reads the pool, also when the thread's screen has gone. */
  readPool?: () => Promise<WireCommentPool | null | undefined>
}

interface WrittenComment {
  text: string
  ID?: number
  /** The top-level comment that it answers. */
  reply?: number | null
  /** Of its files. */
  ticket?: string | null
}

/** These areas keep their comments' files with those of the tasks. */
const TASK_FILE_AREAS = ['tasks2', 'calendar', 'housekeeping']

/** The comments of one item. `base` is a path such as "news/comments". All state is reactive. */
function getApi(base: string, firstSubject: CommentSubject, firstPool?: WireCommentPool | null) {
  const bus = createEventBus<CommentEvents>()
  const itemType = base.replace(/\/comments$/, '')
  const editorApi = editorsApi.get()
  const subject = shallowRef(firstSubject)
  const threads = createThreads(firstPool, () => Number(subject.value.previousReadTime ?? 0))
  const { pool, thread, comments, patchThread } = threads
  const highlighting = createHighlighting(comments)

  const post = (write: CommentWrite, fields: object = {}) =>
    postComment(base, write, { ...fields, ...subject.value, poolID: pool.value?.ID })

  /** What this phone has made, and been told of. The answers do not name the comments. */
  const made: { text: string; after: number }[] = []

  async function setOpen(open: boolean): Promise<void> {
    const answer = await post(open ? 'open' : 'close')
    patchThread({ open })
    bus.emit(open ? 'commentsOpened' : 'commentsClosed', answer)
  }

  const api = markRaw({
    ...createMessenger(),
    ...threads.operations,
    on: bus.on.bind(bus),
    editorApi,
    options: shallowReactive<CommentOptions>({ allowComment: true }),

    get commentPool() {
      return pool.value
    },
    /** Those of the thread on show, oldest first. */
    get conversations() {
      return threads.conversations.value
    },
    get commentCount() {
      return comments().length
    },
    /** 0 for none. */
    get newestID() {
      return comments().at(-1)?.ID ?? 0
    },
    /** As the thread has it by now. */
    latest: (comment: CommentRecord): CommentRecord =>
      comments().find(({ ID }) => ID === comment.ID) ?? comment,
    /** What others have written after the comment with that ID. */
    since: (ID: number): CommentRecord[] =>
      comments().filter((one) => one.ID > ID && one.createrID && one.createrID !== user.get().ID),
    get hiddenCommentCount() {
      return threads.hiddenCount.value
    },
    /** Whether the thread on show takes no new comments. */
    get closed() {
      return thread.value?.open === false
    },

    /** That of the thread on show, also if it stands in a list or in a dialog. */
    getAddress: (): string => {
      const { value } = subject
      const itemID = 'subjectID' in value ? value.subjectID : undefined
      // What waits there must still be found once the item has been moved to another day.
      const anyDay = api.options.isOnly && { dayID: 0 }
      // A note meant for colleagues must never turn up in the field that writes to the guest.
      return getItemURL({ ...value, ...anyDay, itemID, info: { guestComm: api.messenger.facebookBotMode } })
    },

    getItemType: () => itemType,
    getSubject: () => subject.value,
    setSubject: (next: CommentSubject): void => {
      subject.value = next
    },

    updatePreviousReadTime(previousReadTime: CommentSubject['previousReadTime']): void {
      subject.value = { ...subject.value, previousReadTime }
    },

    snapshotInitialComments: highlighting.snapshot,

    /** Before any snapshot the previous reading decides; for an item that was never read, nothing stands out. */
    isNew({ createTime }: CommentRecord): boolean {
      const seenUntil = highlighting.showCommentsAsNewAfter.value || subject.value.previousReadTime
      return Boolean(seenUntil && createTime > seenUntil)
    },

    removeHighlighting(comment?: CommentRecord): void {
      const reading = highlighting.markSeen(comment)
      if (reading) rootBus.emit('commentRead', { api, comment, ...reading })
    },

    /** The files of a new comment, or of one that is edited. */
    newUploads(edited?: CommentRecord): UploadApi {
      const area = TASK_FILE_AREAS.includes(itemType) ? 'tasks' : itemType
      const existing = edited && { commentID: edited.ID, poolId: edited.attachementPoolID }
      const uploadApi = uploads.getApi(`${area}/attachement`, { ...subject.value, ...existing })
      if (edited) uploadApi.setUploaded(edited.attachements)
      return uploadApi
    },

    /** The thread on show, as the server has it now. Nothing if that cannot be read. */
    async readComments(): Promise<readonly CommentRecord[] | undefined> {
      const { readPool } = api.options
      return readPool && threads.commentsIn(await readPool())
    },

    /** The member's own, without those of which the phone knows that they are others than one that is looked for. */
    async readUnknown(isOwn: (comment: CommentRecord) => boolean): Promise<CommentRecord[] | undefined> {
      const isIt =
        ({ text, after }: (typeof made)[number]) =>
        (comment: CommentRecord) =>
          comment.ID > after && textOnOneLine(comment.text) === text
      const own = (await api.readComments())?.filter(isOwn)
      return made.reduce((left, one) => left?.filter((comment) => comment !== left.find(isIt(one))), own)
    },

    /** Creates a comment, or changes the one with this `ID`. Either raises "commentCreated". */
    async saveComment({ text, ID, reply, ticket }: WrittenComment): Promise<CommentAnswer> {
      const { newestID } = api
      const answer = await post(ID ? 'saveComment' : 'create', {
        text,
        contentType: editorApi.contentType,
        threadID: thread.value?.ID ?? null,
        ...(ID ? { commentID: ID } : { mostRecentComment: newestID || undefined }),
        ticket: ticket ?? undefined,
        reply: reply ?? undefined,
      }).catch((failure: unknown) => {
        bus.emit('commentError', failure)
        throw failure
      })
      if (!ID) made.push({ text: textOnOneLine(text), after: newestID })
      // Whoever edits it again goes on from there.
      else patchThread({ comments: comments().map((one) => (one.ID === ID ? { ...one, text } : one)) })
      bus.emit('commentCreated', answer)
      return answer
    },

    async deleteComment({ ID }: CommentRecord): Promise<void> {
      const answer = await post('delete', { id: ID })
      patchThread({ comments: comments().filter((comment) => comment.ID !== ID) })
      bus.emit('commentDeleted', answer)
    },

    openComments: () => setOpen(true),
    closeComments: () => setOpen(false),

    reportComment({ ID }: CommentRecord): void {
      moderationReportModal.open({ entity: reportEntityOf(subject.value, ID) })
    },
  })
  return api
}

export type CommentApi = ReturnType<typeof getApi>

export const commentsApi = { getApi }
