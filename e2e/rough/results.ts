/*
 * Plays works that act on things already standing in the demo hotel: a result for a repair order,
 * a cleaning sent back, an answer to a guest, a new picture. Each one writes a note, taps its way
 * through the page and pushes a claim, which pairs a sentence with a check. The checks read the
 * demo server's state only when they are called, so what arrives late still counts. Some of what
 * is written here lands where the general comparison of entries does not look, and there the claim
 * alone covers it.
 */
import { USER } from '../../demo-server/hotel/ids'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { followUpOf } from '../../demo-server/housekeeping/stateMachine'
import { postsOf } from '../../demo-server/posts/store'
import { findTask } from '../../demo-server/tasks/store'
import { attachmentsOf, ticketsOf } from '../../demo-server/uploads/pools'
import { button, statusStep, topDialog } from '../support/locators'
import { addressIn, post } from '../support/screens'
import { action } from '../support/works'
import { act, addRepair } from './acting'
import type { Member, Note } from './member'
import { attach, pictureOf } from './photos'
import type { Job } from './works'

/** The button of a sheet, also while a message lies above it. */
export const inSheet = ({ page }: Member, title: string, name: string) =>
  page
    .locator('dialog', { has: page.locator('h2', { hasText: title }) })
    .locator('button', { hasText: new RegExp(`^\\s*${name}\\s*$`) })

/** Whether each photo is there, or the member knows that it is not. */
const hasPhotos = ({ toRepeat }: Member, { versions: [{ files }] }: Note, stored: { title: string }[]) =>
  files.every((name) => toRepeat.includes(name) !== stored.some(({ title }) => title === name))

/**
 * Draws twice: about 60 in 100 calls attach a photo, and 20 in 100 of those, so 12 in 100 of all,
 * also lose the upload tickets.
 */
async function addPhoto({ member, demo, random }: Job, note: Note): Promise<void> {
  if (!random.chance(0.6)) return
  await attach(member, note, note.versions[0], topDialog(member.page))
  if (!random.chance(0.2)) return
  await member.rest()
  // The photo is attached by now, but the sheet is not sent, so the caller's submit meets a server
  // without these tickets.
  ticketsOf(demo).clear()
}

/** Completes a repair order that is for this member alone, and says what was done. */
export async function completeWithResult(job: Job): Promise<void> {
  const { member, demo } = job
  const note = member.write('Lift is stuck')
  const order = addRepair(job, note, { needsResult: true })
  // The order with these words is there before the member taps anything, so it has to be found
  // whatever becomes of the completion.
  note.knowledge = 'it is there'

  await member.open(`/repair/detail/${order.taskID}/${order.dayID}`)
  await statusStep(member.page, 'Complete').tap()
  const result = member.page.getByRole('textbox', { name: 'Result' })
  await member.see(result)
  await result.fill(`Freed the door ${note.mark}`)
  await addPhoto(job, note)
  await act(member, () => inSheet(member, 'Submit result', 'Complete'))
  member.claims.push({
    told: `"${note.versions[0].words}" was completed once, with its result`,
    // Counts instead of looking for one: a result recorded twice gives 2 and fails just as 0 does.
    // An order that is not found gives undefined, which is not 1 either.
    isTrue: () =>
      findTask(demo, order)?.history.filter(({ result: said }) => said.includes(note.mark)).length === 1,
  })
}

/** Sends the cleaning of a room back to whoever has done it. */
export async function sendBack(job: Job): Promise<void> {
  const { member, demo } = job
  const state = housekeepingOf(demo)
  // Passes over a cleaning that has been sent back before.
  const isFree = ({ changes }: (typeof state.works)[number]) =>
    !changes.some(({ newStatus }) => newStatus === 'rework')
  // Days are compared in seconds, hence the division: a work from an hour ago qualifies, one of
  // tomorrow does not.
  const cleaning = state.works.find(
    (work) =>
      work.day <= Date.now() / 1000 && work.workStatus === 'open' && followUpOf(state, work) && isFree(work),
  )
  const inspection = cleaning && followUpOf(state, cleaning)
  // Leaves before a note is written, so a round without a fitting cleaning makes no claim.
  if (!cleaning || !inspection) return
  // Sets both states straight on the server's objects, before the page opens: the cleaning waits
  // for its inspection, and the inspection is open to be worked on.
  cleaning.workStatus = 'inspection_pending'
  inspection.workStatus = 'open'
  const note = member.write('Mirror is smeared')
  // The reason goes into the changes of the cleaning, which `entriesOf` does not read. An entry
  // with this mark would be a difference.
  note.knowledge = 'it is not there'

  await member.open(`/housekeeping/detail/${inspection.ID}`)
  await member.see(action(member.page, 'Regress'))
  await action(member.page, 'Regress').tap()
  const reason = member.page.getByRole('textbox', { name: 'What has to be done again?' })
  await member.see(reason)
  await reason.fill(note.versions[0].words)
  await addPhoto(job, note)
  await act(member, () => inSheet(member, 'Submit result', 'Regress'))
  member.claims.push({
    told: `"${note.versions[0].words}" was sent back once`,
    // For each photo exactly one of two things has to hold: it lies in the pool of the cleaning,
    // or its name is in `toRepeat`. Without photos this part is true by itself.
    isTrue: () =>
      cleaning.changes.filter(({ result }) => result?.includes(note.mark)).length === 1 &&
      hasPhotos(member, note, attachmentsOf(demo, cleaning.poolID)),
  })
}

/** Has a partner answer a guest. Nothing in the app lists the words, so whoever is asked whether to send them again lets it be. */
export async function answerPartner({ member, demo }: Job): Promise<void> {
  const { page } = member
  const title = 'Our guest review of the week'
  const note = member.write('See you next year')
  note.knowledge = 'it is not there'

  await member.open(addressIn(demo, post('/handover/detail', title)))
  const reply = button(page, 'Reply to the review')
  await member.see(reply)
  await reply.tap()
  const words = page.getByRole('textbox', { name: 'Your reply' })
  await member.see(words)
  await words.fill(note.versions[0].words)
  const send = () => inSheet(member, 'Reply to the review', 'Send')
  let isSent: boolean
  let isAsked: boolean
  let isInDoubt = false
  do {
    // Remembers how the attempt before ended. If the first tap ends in doubt, the second pass sets
    // this to true, taps once more, and the loop ends whatever comes of it. A failure without
    // doubt is simply tried again.
    isAsked = isInDoubt
    member.expectAnswer()
    await send().tap()
    isSent = await member.hears(send(), async () => !(await send().isVisible()))
    isInDoubt = member.isInDoubt
  } while (!isSent && !isAsked)
  member.claims.push({
    told: `"${note.versions[0].words}" was sent ${isSent ? 'once' : 'once at most'}`,
    isTrue() {
      // The mark has to stand right before a tag, so "n1" is not found in "n12".
      const { length } = postsOf(demo, 'handover')
        .flatMap(({ jobs }) => jobs)
        .filter(({ fields }) => JSON.stringify(fields).includes(`${note.mark}<`))
      // One answer fits both outcomes, none fits only if the member has not seen it go, and two
      // never fit.
      return length === 1 || (!isSent && !length)
    },
  })
  await member.open('/home')
}

/** Takes another picture of themselves. */
export async function changePicture(job: Job): Promise<void> {
  const { member, demo, random } = job
  const note = member.write('Picture')
  note.knowledge = 'it is not there'
  await member.open(`/settings/profileSettings?userID=${USER[member.login]}`)
  await member.see(button(member.page, /^Photos$/i).first())
  await attach(member, note)
  await member.rest()
  // Falls between the upload and "Save", so the save may refer to an upload that the server has
  // let go of.
  if (random.chance(0.3)) ticketsOf(demo).clear()
  await act(member, () => button(member.page, 'Save').last())
  await member.rest()
  const [name = ''] = note.versions[0].files
  // A new picture replaces the former one, so the older claim would turn false. It is found by how
  // its sentence begins, which has to match the one below.
  member.claims = member.claims.filter(({ told }) => !told.startsWith('their picture'))
  member.claims.push({
    told: `their picture is ${name}`,
    isTrue: () => (pictureOf(demo, member.login) === name) !== member.toRepeat.includes(name),
  })
}
