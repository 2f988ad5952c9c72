/*
 * Builds the requests for the poll of one post. Each is a POST below the base path that carries
 * `subjectID` and has its answer checked by `ensureNotRefused`; a vote must pass `ensureSuccess`
 * as well.
 */
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { toCreateRequest, toEditRequest, type ModalPoll } from './form/modalPoll'

export type PollBase = 'news/poll' | 'ideas/poll' | 'handover/poll'

/** The requests for the one poll of a post. */
export function pollApi(base: PollBase, subjectID: number) {
  // `subjectID` is spread last, so no field of the same name can replace it.
  const post = (action: string, fields: object) =>
    ajax(`${base}/${action}`)
      .post({ ...fields, subjectID })
      .then(ensureNotRefused)

  return {
    create: (modalPoll: ModalPoll) => post('create', toCreateRequest(modalPoll)),
    edit: (modalPoll: ModalPoll) => post('edit', toEditRequest(modalPoll)),
    deletePoll: (pollID: number) => post('delete', { pollID }),

    vote: (pollID: number, answer: readonly number[]) =>
      post('vote', { return: '', answer, pollID }).then(ensureSuccess),

    // `time` is the sender's clock, cut to whole Unix seconds.
    remind: (pollID: number, recipientIDs: readonly number[]) =>
      post('sendReminder', { pollID, recipientIDs, time: Math.floor(Date.now() / 1000) }),
  }
}

export type PollApi = ReturnType<typeof pollApi>
