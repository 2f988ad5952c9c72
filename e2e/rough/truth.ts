/*
 * Turns the state of the demo server into a flat list of entries and compares it with what the
 * members believe. `entriesOf` takes such a list, `changesSince` sets two of them against each
 * other by key, and `differences` adds the notes: it looks for each note among the later entries
 * and then reports whatever changed without belonging to a note. Notes and entries are linked by
 * the mark in the text and, where given, the room. An empty result means that server and members
 * agree.
 */
import { assetsOf } from '../../demo-server/assets/seed'
import { chatsOf } from '../../demo-server/chat/store'
import { poolOf, type DemoComment } from '../../demo-server/comments/store'
import { articlesOf, currentOf } from '../../demo-server/handbook/store'
import { momentsOf, poolKeyOf as momentKey } from '../../demo-server/moments/store'
import { isHidden as isHiddenPost, postsOf } from '../../demo-server/posts/store'
import { poolKeyOf as postKey } from '../../demo-server/posts/wire'
import type { Demo } from '../../demo-server/state'
import { locationName, plainText } from '../../demo-server/tasks/names'
import { tasksOf } from '../../demo-server/tasks/store'
import { isHidden } from '../../demo-server/tasks/task'
import { attachmentsOf } from '../../demo-server/uploads/pools'
import type { Note } from './member'

/** Anything that a member can have written, as the server has it. */
interface Entry {
  /** The same for the same entry, however it changes. */
  key: string
  /**
   * Where an entry has a title and a text, both stand here, joined by " | ", so a mark is found in
   * either.
   */
  text: string
  /**
   * Sorted by name, because lists of files are compared as joined strings.
   */
  files: string[]
  /** The text of the item or the name of the chat that it belongs to. */
  on?: string
  /** Where it is. */
  place?: string
  /** Whom and what it is meant for, which nobody here changes. */
  aim?: string
}

/**
 * One string lets facts be compared with `===`, lists included. An undefined fact and a null one
 * both come out as null.
 */
const aimOf = (...facts: unknown[]) => JSON.stringify(facts)

/**
 * Builds new objects on each call, so a list taken earlier keeps its content while the server goes
 * on changing.
 */
export function entriesOf(demo: Demo): Entry[] {
  // Leaves out hidden attachments and links, so a removed photo that is merely hidden counts as
  // gone.
  const filesIn = (poolID?: number | null) =>
    attachmentsOf(demo, poolID)
      .filter(({ mimeType, hidden }) => !hidden && !mimeType.startsWith('link'))
      .map(({ title }) => title)
      .sort()
  // Takes the text of the parent first, and then serves as the mapping for each of its comments.
  const comment = (on: string) => (one: DemoComment) => ({
    key: `comment ${one.ID}`,
    text: plainText(one.text),
    files: filesIn(one.filePoolID),
    on,
  })
  // Comments come in only along with their parent, so those under a hidden task or post are left
  // out too.
  const withComments = (entry: Entry, pool: Parameters<typeof poolOf>[1]) => [
    entry,
    ...poolOf(demo, pool).threads.flatMap(({ comments }) => comments.map(comment(entry.text))),
  ]

  return [
    ...tasksOf(demo)
      .filter((task) => !isHidden(task))
      .flatMap((task) =>
        withComments(
          {
            key: `${task.type} ${task.eventID}`,
            text: [task.title, plainText(task.text)].join(' | '),
            files: filesIn(task.attachementPoolID),
            place: locationName(demo, task),
            aim: aimOf(task.locationID, task.realRecipients, task.priority, task.categoryID),
          },
          `task:${task.eventID}`,
        ),
      ),
    ...postsOf(demo)
      .filter((post) => !isHiddenPost(post))
      .flatMap((post) =>
        withComments(
          {
            key: `${post.kind} ${post.ID}`,
            text: [post.title, plainText(post.text)].join(' | '),
            files: filesIn(post.poolID),
            aim: aimOf(post.recipients, post.categoryID),
          },
          postKey(post),
        ),
      ),
    ...momentsOf(demo).list.flatMap((moment) =>
      withComments(
        { key: `moment ${moment.ID}`, text: plainText(moment.text), files: filesIn(moment.poolID) },
        momentKey(moment),
      ),
    ),
    ...articlesOf(demo).map((article) => {
      // Only the current version counts; former ones would make a mark appear more than once.
      const { title, text, poolID } = currentOf(article)
      return {
        key: `article ${article.ID}`,
        text: [title, plainText(text)].join(' | '),
        files: filesIn(poolID),
      }
    }),
    ...assetsOf(demo).assets.map(({ ID, name, poolID }) => ({
      key: `asset ${ID}`,
      text: name,
      files: filesIn(poolID),
    })),
    ...[...chatsOf(demo).values()].flatMap((chat) => [
      { key: `chat ${chat.ID}`, text: chat.name, files: [] },
      ...chat.messages.map(({ ID, text, filePoolID }) => ({
        key: `message ${ID}`,
        text: plainText(text),
        files: filesIn(filePoolID),
        on: chat.name,
      })),
    ]),
  ]
}

/**
 * Serves as the measure of change too: `changesSince` compares these sentences. The place is not
 * part of them, so a new place alone is no change. A count of 0 files is dropped by the filter,
 * while an empty `on` is kept.
 */
const describe = ({ key, text, files, on, aim }: Entry) =>
  [
    `${key} "${text}"`,
    files.length && `with ${files.join(', ')}`,
    on !== undefined && `on "${on}"`,
    aim && `for ${aim}`,
  ]
    .filter(Boolean)
    .join(' ')

/** What has become of the entries that there were, and what has come since. */
export function changesSince(before: readonly Entry[], after: readonly Entry[]) {
  const known = new Map(before.map((entry) => [entry.key, entry]))
  const present = new Map(after.map((entry) => [entry.key, entry]))
  return {
    gone: before.filter(({ key }) => !present.has(key)).map(describe),
    changed: before.flatMap((entry) => {
      // An entry that has vanished gives nothing here, since `gone` already lists it.
      const now = present.get(entry.key)
      return now && describe(now) !== describe(entry) ? `${describe(entry)} is now ${describe(now)}` : []
    }),
    added: after.filter(({ key }) => !known.has(key)),
  }
}

/**
 * The word boundaries keep "n1" from matching "n12". A note with a room matches only an entry
 * whose place names that room, so one without a place never fits it. This tells apart two notes
 * with the same mark.
 */
const holds = ({ text, place }: Entry, { mark, room }: Note) =>
  new RegExp(`\\b${mark}\\b`).test(text) && (room === undefined || place?.includes(room) === true)

/** Whom and what the server has it for. */
export const aimOnServer = (demo: Demo, note: Note) =>
  entriesOf(demo).find((entry) => holds(entry, note))?.aim

/** What the server has, against what the members believe that it has. */
export function differences(
  before: readonly Entry[],
  after: readonly Entry[],
  notes: readonly Note[],
): string[] {
  // `before` has to be taken ahead of the members' writing: what is gone or changed is reported
  // without a look at the notes, and only added entries may belong to one.
  const found: string[] = []

  for (const note of notes) {
    // More than one match is a difference whatever the member knows. With 'it may be there', none
    // and one are both fine, and nothing further is checked.
    const entries = after.filter((entry) => holds(entry, note))
    const [entry] = entries
    const told = `"${note.versions.map(({ words }) => words).join('" or "')}"`
    if (entries.length > 1)
      found.push(`${told} is there ${entries.length} times: ${entries.map(describe).join('; ')}`)
    else if (!entry && note.knowledge === 'it is there')
      found.push(`${told} was told as saved, and is not there`)
    else if (entry && note.knowledge === 'it is not there')
      found.push(`${told} was told as not saved, and is there: ${describe(entry)}`)
    else if (entry && note.knowledge === 'it is there') {
      // After an edit in doubt a note has several versions, and any whose words are in the entry
      // will do. With files [a] in one and [a, b] in the other, the entry may have either list,
      // but not [b].
      const possible = note.versions.filter(({ words }) => entry.text.includes(words))
      const fileLists = possible.map(({ files }) => files.toSorted().join())
      if (!possible.length) found.push(`${told} has other words: ${describe(entry)}`)
      else if (!fileLists.includes(entry.files.join()))
        found.push(`${told} was to have the files [${fileLists.join('] or [')}]: ${describe(entry)}`)
      // Checked apart from words and files, so one entry can give two differences.
      if (note.on && !entry.on?.includes(note.on))
        found.push(`${told} belongs to "${note.on}": ${describe(entry)}`)
    }
  }

  // An added entry is excused by any note that matches it, even one believed not to be there, as
  // the loop above has already reported that.
  const ofMembers = (entry: Entry) => notes.some((note) => holds(entry, note))
  const { gone, changed, added } = changesSince(before, after)
  found.push(
    ...gone.map((entry) => `gone, though nobody has deleted it: ${entry}`),
    ...changed.map((entry) => `changed by nobody: ${entry}`),
    ...added.filter((entry) => !ofMembers(entry)).map((entry) => `written by nobody: ${describe(entry)}`),
  )
  return found
}
