/*
 * Answers what handovers need beyond reading and saving: recent recipients, access to the shared
 * checklist, and jobs started from an entry. doAction puts a pending job on the handover and
 * answers with its ID; runJob later finds the job by that ID and moves it to done. The jobs live
 * on the posts, the ID counter in the closure of handoverRoutes.
 */
import type { Api } from '../api'
import { registerChecklistHost } from '../checklists/hosts'
import { badRequest, refuse } from '../refusals'
import { requestedPost, recipientIDsOf, rightsOn } from './access'
import { findPost, postsOf } from './store'

/** A partner's server needs a moment: a job is done when it has been asked for so often. */
const POLLS = 1

/** Whom the member writes to, the shared checklist, and what partners offer. */
export function handoverRoutes(api: Api): void {
  const { demo } = api
  // One counter serves all handovers, since runJob gets no post ID and searches the jobs of every
  // handover.
  let lastJobID = 0

  api.post('handover/lastContacted', ({ body, userID }) => {
    const own = postsOf(demo, 'handover')
      .filter(({ createrID, zubID }) => createrID === userID && zubID === body.number('zubID'))
      .reverse()
    // A Set keeps the first place of a repeated ID, so [7, 3, 7, 9] becomes [7, 3, 9]. At most
    // five remain.
    const distinct = (IDs: number[]) => [...new Set(IDs)].slice(0, 5)
    return {
      success: true,
      recentRecipients: {
        user: distinct(own.flatMap(({ recipients }) => recipients.user)),
        groups: distinct(own.flatMap(({ recipients }) => recipients.group)),
      },
    }
  })

  registerChecklistHost(demo, 'handover', (subject, { userID }) => {
    const handover = findPost(demo, 'handover', subject.number('handoverID'))
    if (!handover || !rightsOn(demo, handover, userID).read) return undefined
    const isOwner = rightsOn(demo, handover, userID).delete
    return {
      mode: 'cooperative',
      checklistID: handover.checklistID,
      mayAnswer: isOwner || recipientIDsOf(demo, handover).includes(userID),
      mayOverride: isOwner,
      onAnswer: () => ({}),
    }
  })

  api.post('api/doAction', (call) => {
    const { body } = call
    if (body.text('itemType') !== 'handover') badRequest('only handovers have actions')
    const handover = requestedPost(demo, 'handover', body.number('itemID'), call)
    if (handover.type !== 'API') refuse('This entry has no actions.')
    body.text('actionType')
    const job = { ID: ++lastJobID, status: 'pending', polls: 0, fields: body.record('fields').raw }
    handover.jobs.push(job)
    return { success: true, jobID: job.ID }
  })

  api.post('api/runJob', ({ body }) => {
    const ID = body.number('jobID')
    const job = postsOf(demo, 'handover')
      .flatMap(({ jobs }) => jobs)
      .find((one) => one.ID === ID)
    if (!job) refuse('unknown job')
    job.polls += 1
    // With POLLS at 1 the first request takes polls from 0 to 1 and already answers done; at 3 the
    // first two would answer pending.
    if (job.polls >= POLLS) job.status = 'done'
    return { success: true, status: job.status }
  })
}
