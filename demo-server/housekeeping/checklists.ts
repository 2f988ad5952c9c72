/*
 * Decides which checklist belongs to an entry of a work or to one of its labels, and accepts
 * answers by the same lookups that serve the display. Entries draw on templates seeded once for a
 * demo, labels on the IDs in their own settings. Setting up goes through hostChecklists, which
 * seeds answers from the changes of each work, gives the cot labels their checklist and then
 * registers the host that resolves later answers.
 */
import { registerChecklistHost } from '../checklists/hosts'
import { seedAnswers, seedChecklist } from '../checklists/seed'
import { checklistOf, embedChecklist } from '../checklists/store'
import type { Fields } from '../fields'
import { ZUB } from '../hotel/ids'
import { defineState, type Demo } from '../state'
import type { DemoEntry, DemoWork } from './model'
import { LABEL, labelID } from './seed/setup'
import { housekeepingOf, mayChange } from './state'
import { isFinished } from './stateMachine'

const templatesOf = defineState((demo) => ({
  departure: seedChecklist(demo, 'departure'),
  stayover: seedChecklist(demo, 'stayover'),
  roomCheck: seedChecklist(demo, 'roomCheck'),
  cot: seedChecklist(demo, 'cot'),
  service: seedChecklist(demo, 'service'),
}))

/** A work has its checklist on the first of its entries only. */
function checklistIDOf(demo: Demo, { routine, entries }: DemoWork, entry: DemoEntry): number | undefined {
  const { departure, stayover, roomCheck, service } = templatesOf(demo)
  if (entry !== entries[0]) return undefined
  // The order of these checks decides. A ppm routine gets the service list even if its type is
  // inspection, and one checkout among the entries makes the whole work a departure: entries of
  // stay and checkout give departure, not stayover.
  if (routine.variant === 'ppm') return service
  if (routine.type === 'inspection') return roomCheck
  if (entries.some(({ condition }) => condition === 'checkout')) return departure
  return entry.condition === 'stay' ? stayover : undefined
}

export function checklistOfEntry(demo: Demo, work: DemoWork, entry: DemoEntry) {
  return embedChecklist(demo, checklistIDOf(demo, work, entry), { workID: entry.ID })
}

/** That of the label for this kind of stay, or else its own. */
function checklistIDOfLabel(demo: Demo, { routine }: DemoWork, { condition }: DemoEntry, ID: number) {
  const label = housekeepingOf(demo).labels.find((one) => one.ID === ID)
  // For routine 11 and a stay, activeRoutines[11].stay.checklistID wins if it is set, otherwise
  // the label's own checklistID counts. With neither, Number makes NaN of undefined, which equals
  // no ID.
  return Number(label?.activeRoutines?.[routine.ID]?.[condition]?.checklistID ?? label?.checklistID)
}

export function checklistOfLabel(demo: Demo, work: DemoWork, entry: DemoEntry, ID: number) {
  const owner = { workID: entry.ID, labelID: ID }
  const { checklist, clResponses } = embedChecklist(demo, checklistIDOfLabel(demo, work, entry, ID), owner)
  return { checklist, clResponses }
}

/** What an answer may be about: the checklist of an entry, or of a label that it has. */
function answeredIn(demo: Demo, work: DemoWork, subject: Fields): number | undefined {
  const entry = work.entries.find(({ ID }) => ID === subject.number('workID'))
  const label = subject.number('labelID', 0)
  // A missing or zero labelID means that the answer is about the entry's own checklist.
  if (!label) return entry && checklistIDOf(demo, work, entry)
  return entry?.labelIDs.includes(label) ? checklistIDOfLabel(demo, work, entry, label) : undefined
}

export function checklistMetaOf(demo: Demo, work: DemoWork) {
  const [entry] = work.entries
  return (entry && checklistOfEntry(demo, work, entry).clMeta) ?? undefined
}

function seedWorkAnswers(demo: Demo, work: DemoWork): void {
  const [entry] = work.entries
  const checklistID = entry && checklistIDOf(demo, work, entry)
  // The last finishing change supplies the user and time of the answers. Failing that, the first
  // start does, with a count of 1, and a work with neither gets no answers.
  const finish = work.changes.findLast(({ newStatus }) => isFinished(newStatus))
  const change = finish ?? work.changes.find(({ newStatus }) => newStatus === 'in_progress')
  if (!checklistID || !change) return
  const count = finish ? undefined : 1
  seedAnswers(
    demo,
    checklistID,
    { workID: entry.ID },
    { userID: change.userID, time: change.createTime, count },
  )
}

export function hostChecklists(demo: Demo): void {
  const { works, labels } = housekeepingOf(demo)
  for (const work of works) seedWorkAnswers(demo, work)
  // The cot checklist is looked up once, so the cot labels of all zubs share the same object.
  const checklist = checklistOf(demo, templatesOf(demo).cot)
  for (const zubID of Object.values(ZUB)) {
    const cot = labels.find(({ ID }) => ID === labelID(zubID, LABEL.cot))
    if (cot) Object.assign(cot, { checklist, checklistID: checklist?.ID })
  }

  registerChecklistHost(demo, 'housekeeping', (subject, { userID }) => {
    // In a subject, workGroupID is the ID of the work, while workID is that of one entry in it.
    const work = works.find(({ ID }) => ID === subject.number('workGroupID'))
    return (
      work && {
        mode: 'alone',
        checklistID: answeredIn(demo, work, subject),
        mayAnswer: mayChange(demo, userID, work),
        mayOverride: false,
        onAnswer: ({ isComplete }) => (isComplete ? { info: 'checklistCompleted' } : {}),
      }
    )
  })
}
