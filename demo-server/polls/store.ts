/*
 * Holds the polls in memory and builds a member's view of one, counting the votes anew each time.
 */
import type { PollRecord, WirePoll } from '@/common/polls/pollRecord'
import { defineState, type Demo } from '../state'

export interface DemoPoll extends Omit<
  PollRecord,
  'answers' | 'recipients' | 'answeredCount' | 'recipientCount'
> {
  answers: { ID: number; text: string }[]
  voterIDs: number[]
}

/** By post, such as "news:1". */
export const pollsOf = defineState(() => new Map<string, DemoPoll>())

const counterOf = defineState(() => ({ lastID: 0 }))

/**
 * Polls and their answers draw on the same counter, so no two of them share an ID within a demo.
 */
export const nextPollID = (demo: Demo): number => ++counterOf(demo).lastID

/** A post's `poll` as this member gets it. Of an anonymous poll they see only their own votes. */
export function embedPoll(demo: Demo, key: string, viewerID: number): WirePoll | null {
  const stored = pollsOf(demo).get(key)
  if (!stored) return null
  const { voterIDs, replies, answers, ...poll } = stored
  // Somebody who picked two answers has two replies but counts once here.
  const answered = [...new Set(replies.map(({ userID }) => userID))]
  // The counts take in everybody's votes, even where the replies are cut down to the viewer's own.
  return {
    ...poll,
    answers: answers.map((answer) => ({
      ...answer,
      count: replies.filter(({ answerID }) => answerID === answer.ID).length,
    })),
    replies: replies.filter(({ userID }) => !poll.anonymous || userID === viewerID),
    recipients: { all: voterIDs, answered },
    answeredCount: answered.length,
    recipientCount: voterIDs.length,
  }
}
