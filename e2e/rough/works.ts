import type { Locator, Page } from '@playwright/test'
import { chatsOf } from '../../demo-server/chat/store'
import type { Demo } from '../../demo-server/state'
import { ticketsOf } from '../../demo-server/uploads/pools'
import { creations, type Creation } from '../support/creations'
import { button, commentForm, field } from '../support/locators'
import { chatNamed, message, messageField } from '../support/chat'
import { addressIn, item } from '../support/screens'
import { pick, titleField } from '../support/taskForm'
import { expect } from '../support/test'
import { act, archivePost, countMinibar, readMeter, workOff } from './acting'
import { completeAtOnce } from './lastPoint'
import type { Member, Note, Version } from './member'
import { postponeAll } from './moving'
import { attach } from './photos'
import type { Random } from './random'
import { answerPartner, changePicture, completeWithResult, sendBack } from './results'
import { send, wordsIn, type Form, type Sent } from './sending'
import { takeBack } from './takingBack'
import { aimOnServer } from './truth'

/**
 * What each work gets. Its draws have to come from `random`, and in a fixed order, or the same
 * seed would no longer play the same round.
 */
export interface Job {
  member: Member
  demo: Demo
  random: Random
}

/** One thing that a member does. */
interface Work {
  name: string
  weight: number
  do: (job: Job) => Promise<unknown>
}

/**
 * A handful is enough, as notes are told apart by the mark in their words and not by these.
 */
const WORDS = ['Lamp flickers', 'Two towels', 'Check the door', 'Ready for the guest']

/**
 * Sends a form and writes the outcome on the note: what is known, the final words, whether it is a
 * draft and where it can be seen.
 */
async function sendNote({ member, demo, random }: Job, note: Note, form: Form): Promise<Sent> {
  // The server lets go of what has been uploaded for too long.
  if (random.chance(0.08)) {
    ticketsOf(demo).clear()
    member.log('  (the server lets go of all uploads)')
  }
  const sent = await send(member, random, form)
  const { knowledge, words, isDraft, isElsewhere } = sent
  note.knowledge = knowledge
  // They may differ from what was filled in, for instance when the member typed " and more" in
  // time. The comparison looks for exactly these words in the entry.
  note.versions[0].words = words
  // That of a comment or a message stays in its field.
  note.isDraft = isDraft === true && !note.on
  // Keeps what follows "#!": from "app#!/repair/detail/5/7" it leaves "/repair/detail/5/7", which
  // `member.open` takes.
  const address = member.page.url().replace(/.*#!/, '')
  const isOnShow = knowledge === 'it is there' && !isElsewhere && !note.on
  // Only a note with an address can be picked for an edit later, so it is stored just when the
  // saved item itself is on show.
  if (isOnShow && address.includes('/detail/')) note.address = address
  return sent
}

/** Sends a draft that was left on the server. */
async function takeUp(job: Job, note: Note): Promise<void> {
  const { page } = job.member
  // Has to be set before sending: `send` recognizes the member's own words in a field by this
  // mark.
  job.member.current = note.mark
  await job.member.open('/drafts')
  await page.getByText(note.mark).first().tap()
  await job.member.see(titleField(page))
  // A draft has to come back with the words that the last sending recorded.
  await expect(titleField(page)).toHaveValue(note.versions[0].words)
  // May end as a draft once more. `sendNote` sets `isDraft` anew each time, and the loop that
  // calls this relies on it.
  await sendNote(job, note, { words: titleField(page), send: button(page, /^(Send|Save)$/) })
}

/**
 * Describes a place to write in by functions of the page, so that the same thread still works on
 * another page after a restart.
 */
interface Thread {
  address: () => string
  /** The name of what it belongs to. */
  on: string
  words: (page: Page) => Locator
  send: (page: Page) => Locator
  /** What shows that something has arrived. */
  arrived: (page: Page, mark: string) => Locator
}

/** What is typed while it is on its way stays as the next one. */
const formIn = ({ words, send: control }: Thread, member: Member): Required<Form> => ({
  words: words(member.page),
  send: control(member.page),
  // The field does not vanish here, so sent means that the mark has left it. Words typed meanwhile
  // without the mark do not count as unsent.
  isSent: async () => !(await wordsIn(words(member.page))).includes(member.current),
})

/** Writes a comment or a message in what is open. Gives nothing if the member does not want it any more. */
async function writeIn(job: Job, thread: Thread): Promise<Note | undefined> {
  const { member, random } = job
  const { on, words } = thread
  await member.see(words(member.page))
  // It still holds what was left there before.
  if ((await wordsIn(words(member.page))).trim()) return undefined
  const note = member.write(random.pick(WORDS), on)
  await words(member.page).fill(note.versions[0].words)
  if (random.chance(0.3)) await attach(member, note)
  const { isGivenUp } = await sendNote(job, note, formIn(thread, member))
  // Without a note the caller plans no further sending, so words that were given up are not sent
  // after all.
  return isGivenUp ? undefined : note
}

/** What could not be sent stays in its field, or is sent by the app. */
function seeTo({ member }: Job, thread: Thread, note: Note): void {
  const { address, words, arrived } = thread
  // Says ahead what the task below has to bring about, even if the sending ended in doubt.
  note.knowledge = 'it is there'
  member.toDo.push(async () => {
    member.current = note.mark
    // Goes elsewhere first, so that the thread is entered afresh even if it is the one already
    // open.
    await member.open('/home')
    await member.open(address())
    await member.see(words(member.page))
    const isKept = (await wordsIn(words(member.page))).includes(note.mark)
    // Words can be in the field although they have arrived. Sending them then would put them there
    // twice.
    if (isKept && !(await arrived(member.page, note.mark).count())) {
      await member.rest()
      const { files } = note.versions[0]
      const lost = files.filter((name) => member.toRepeat.includes(name))
      // Takes the lost photos off the list and attaches as many new ones. With files [a, b] and b
      // to be repeated, the list becomes [a], and one new picture is added.
      note.versions[0].files = files.filter((name) => !lost.includes(name))
      while (lost.pop()) await attach(member, note)
      const form = formIn(thread, member)
      // Taps again until the mark has left the field, as a single attempt may fail on the bad
      // line.
      do await form.send.tap()
      while (!(await member.hears(form.send, form.isSent)))
    }
    // Repeats until the entry shows. Each pass may tap one hint and then counts again.
    await member.until(async () => {
      // A tap on the first sends it, on the second shows more of the thread.
      const unsent = member.page.getByText(/^Not sent yet|^Show .* earlier comment/).first()
      if (await unsent.isVisible()) await unsent.tap()
      return (await arrived(member.page, note.mark).count()) > 0
    })
  })
}

async function converse(job: Job, thread: Thread): Promise<void> {
  const note = await writeIn(job, thread)
  if (note) seeTo(job, thread, note)
}

const chatOf = (job: Job, on: string): Thread => ({
  // Looks the chat up only when called, because the thread of a new group is described before its
  // chat exists.
  address: () => `/chat/${chatNamed(job.demo, on).ID}`,
  on,
  words: messageField,
  send: (page) => button(page, 'Send'),
  // Of several that are on their way, only the last one says so.
  arrived: (page, mark) => message(page, mark).and(page.locator('[data-message]')),
})

const creation = ({ name, address: start, enter, words = titleField, send: control }: Creation): Work => ({
  name: `makes ${name}`,
  weight: 2,
  // Opens the form, fills it, perhaps restarts the app or adds a photo, and sends it. The draws
  // for these come in this order whatever the creation is.
  async do(job) {
    const { member, demo, random } = job
    const { page } = member
    await member.open(addressIn(demo, start))
    const note = member.write(random.pick(WORDS))
    await member.see(words(page).last())
    await enter?.(page)
    await words(page).last().fill(note.versions[0].words)
    // Who has no calendar of their own has to choose one.
    if (name === 'an appointment') await field(page, 'Calendar').selectOption('Hotel Lindenkai')
    if (random.chance(0.15)) {
      member.log('  loses the app behind the camera')
      await member.restartApp()
      await member.takeUpForm()
      await member.see(words(member.page).last())
      // The restarted app has to offer the form again with what was typed, or the round stops
      // here.
      expect(await wordsIn(words(member.page).last())).toContain(note.mark)
    }
    if (random.chance(0.4)) await attach(member, note)
    if (!control) return
    // Reads `member.page` again instead of using `page`, which may belong to the app before the
    // restart.
    await sendNote(job, note, { words: words(member.page).last(), send: control(member.page) })
    // Whoever has left it as a draft finishes it in the end.
    member.toDo.push(async () => {
      // One attempt may leave a draft again, so it goes on until the note is none.
      while (note.isDraft) await takeUp(job, note)
    })
  },
})

/** The next room may need the same. */
const forTwoRooms = ({ name, address, enter, send: control }: Creation): Work => ({
  name: `makes ${name} for each of two rooms`,
  weight: 3,
  // Makes the same item twice, with only the room to tell the two apart, so a mix-up of the two
  // shows as one missing and one too many.
  async do(job) {
    const { member, demo, random } = job
    let note: Note | undefined
    for (const room of ['Room 201', 'Room 202']) {
      // Two drafts of the same words could not be told apart.
      if (note?.isDraft) return
      await member.open(addressIn(demo, address))
      // The app may have ended with the first one.
      const { page } = member
      // The first pass writes a note and adds its room, the second derives one from it for the
      // other room. The room is what `holds` checks against the place.
      note = note ? member.writeAgain(note, room) : Object.assign(member.write(random.pick(WORDS)), { room })
      await member.see(titleField(page))
      await enter?.(page)
      await pick(page, 'Location', room)
      await titleField(page).fill(note.versions[0].words)
      if (control) await sendNote(job, note, { words: titleField(page), send: control(page) })
    }
  },
})

/**
 * These have to equal the names of the creations. One that is not listed is left out without a
 * word.
 */
const ITEMS = [
  ...[
    'an item',
    'a repair order',
    'a guest request',
    'a complaint',
    'an appointment',
    'a news post',
    'an idea',
  ],
  ...['a handover', 'an article', 'a moment', 'an asset'],
]

/**
 * Weights are relative: 8 comes up four times as often as 2 when drawn with `weighted`. That
 * method walks the list in order, so moving, adding or reweighting a row changes what a given seed
 * plays.
 */
export const works: Work[] = [
  ...creations.filter(({ name }) => ITEMS.includes(name)).map(creation),
  ...creations.filter(({ name }) => ['an item', 'a repair order'].includes(name)).map(forTwoRooms),
  {
    name: 'edits what they have made',
    weight: 8,
    async do(job) {
      const { member, demo, random } = job
      const { page } = member
      const notes = member.notes.filter(({ address }) => address)
      if (!notes.length) return
      const note = random.pick(notes)
      member.current = note.mark
      await member.open(note.address ?? '')
      const options = button(page.getByRole('banner'), 'Options')
      await member.see(options)
      await options.tap()
      await button(page.getByRole('dialog'), /^Edit/).first().tap()
      const words = titleField(page)
      await member.see(words)
      // The mark stays in the new words, or the entry could no longer be matched with its note.
      await words.fill(`${random.pick(WORDS)} again ${note.mark}`)
      const [known, ...others] = note.versions
      // Copies the files, so that changes to the photos leave the known version alone until the
      // outcome is clear.
      const version = { words: '', files: [...known.files] }
      // Photos are touched only while there is a single version. With several, it is not known
      // which of them the server has, nor which photo could be removed.
      if (!others.length && random.chance(0.4)) {
        const [former] = version.files.splice(0, 1)
        // One that was told to be missing is not there.
        if (former && !member.toRepeat.includes(former))
          await act(member, () => button(page, `Remove ${former}`))
        await attach(member, note, version)
      }
      // Read before sending, so that the claim below can compare it with what the server has in
      // the end.
      const aim = aimOnServer(demo, note)
      // Does not go through `sendNote`, which would overwrite the words of the first version
      // before it is known whether the edit has arrived.
      const sent = await send(member, random, { words, send: button(page, /^(Send|Save)$/) })
      version.words = sent.words
      // After an edit of which nobody knows whether it has arrived, its photos may be there or not.
      const reworded = ({ files }: Version) => ({ words: sent.words, files })
      // The words are settled by this edit, but not the files: from versions with [a] and [a, b]
      // come two with the new words, one for each list.
      const versions: Note['versions'] = others.length
        ? [reworded(known), ...others.map(reworded)]
        : [version]
      // An edit that arrived replaces the versions, one in doubt is added to them, and one that
      // failed leaves them as they are. So [A] with an edit B in doubt becomes [A, B], and either
      // will do.
      if (sent.knowledge === 'it is there') note.versions = versions
      if (sent.knowledge === 'it may be there') note.versions.push(...versions)
      member.claims.push({
        told: `an edit of "${note.mark}" changes nothing else`,
        isTrue: () => aimOnServer(demo, note) === aim,
      })
    },
  },
  {
    name: 'takes up a draft',
    weight: 5,
    async do(job) {
      // Takes the first draft there is; without one the work does nothing.
      const note = job.member.notes.find(({ isDraft }) => isDraft)
      if (note) await takeUp(job, note)
    },
  },
  { name: 'works off a repair order', weight: 6, do: workOff },
  { name: 'completes a repair order with its last point', weight: 4, do: completeAtOnce },
  { name: 'archives a post', weight: 3, do: archivePost },
  { name: 'reads a meter', weight: 3, do: readMeter },
  { name: 'counts a minibar', weight: 3, do: countMinibar },
  { name: 'completes a repair order with a result', weight: 4, do: completeWithResult },
  { name: 'sends a room back', weight: 3, do: sendBack },
  { name: 'has a partner answer a guest', weight: 3, do: answerPartner },
  { name: 'changes their picture', weight: 3, do: changePicture },
  { name: 'changes a note, or takes that back', weight: 4, do: takeBack },
  { name: 'has what others work on postponed', weight: 8, do: postponeAll },
  {
    name: 'writes a comment',
    weight: 6,
    async do(job) {
      const on = job.random.pick(['Television has no signal', 'Tap drips'])
      const address = addressIn(job.demo, item('/repair/detail', on))
      await job.member.open(address)
      await converse(job, {
        address: () => address,
        on,
        words: (page) => commentForm(page).getByRole('textbox'),
        send: (page) => button(commentForm(page), 'Comment'),
        // Looks only at articles in the list, so the same words still standing in the form do not
        // count as arrived.
        arrived: (page, mark) => page.getByRole('listitem').getByRole('article').filter({ hasText: mark }),
      })
    },
  },
  {
    name: 'writes in a chat',
    weight: 6,
    async do(job) {
      const thread = chatOf(job, 'Heads of department')
      await job.member.open(thread.address())
      await converse(job, thread)
    },
  },
  {
    name: 'starts a group',
    weight: 4,
    async do(job) {
      const { member, demo } = job
      const { page } = member
      await member.open('/chat/creation/recipient-selection?networkFilter=1')
      const group = member.write('Group')
      const { words: name } = group.versions[0]
      const kitchen = page.getByRole('checkbox', { name: /^Kitchen/ })
      await member.see(kitchen)
      await kitchen.tap()
      await act(member, () => button(page, /^Confirm participants/))
      await page.getByLabel('Group name').fill(name)
      await act(member, () => button(page, 'Save'))
      const thread = chatOf(job, name)
      const note = await writeIn(job, thread)
      // The group stands or falls with its first message, so it takes over what is known of that.
      // If the message was given up or never written, the group stays in doubt.
      group.knowledge = note?.knowledge ?? 'it may be there'
      if (!note || group.knowledge !== 'it is there') return
      // It is made with its first message, which the app sends by itself.
      const isMade = () => [...chatsOf(demo).values()].some((chat) => chat.name === name)
      // Pushed ahead of the task from `seeTo`, which looks the chat up by its name and needs it to
      // exist.
      member.toDo.push(() => member.until(() => Promise.resolve(isMade())))
      seeTo(job, thread, note)
    },
  },
]
