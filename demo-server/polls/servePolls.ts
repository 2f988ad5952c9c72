/*
 * Lets any kind of post carry a poll: the caller's `hostOf` finds the post that a request is
 * about, and the post's key finds its poll, so there is one poll per post at most. Creating has a
 * route of its own. The other four actions go through `change`, which makes the shared checks and
 * then hands over the stored poll, to be altered in place.
 */
import type { Api, Call } from '../api'
import { now, timeOfText } from '../clock'
import type { Fields } from '../fields'
import { membersOfGroup, membersOfZub } from '../hotel/hotel'
import type { DemoItem } from '../items/registry'
import { notify } from '../notifications/notify'
import { badRequest, refuse } from '../refusals'
import { nextPollID, pollsOf, type DemoPoll } from './store'

/** The post that a poll request is about. */
export interface PollHost {
  /**
   * Must be the key that `embedPoll` is given for the same post, or the poll will not show there.
   */
  key: string
  /**
   * Its author may change the poll as its creator may, and its `zubID` says whose members can be
   * picked as voters.
   */
  item: DemoItem
  /** Its recipients. */
  concernedIDs: number[]
}

/** Adds the five poll endpoints under "<area>/poll". */
export function servePolls(api: Api, area: string, hostOf: (call: Call) => PollHost): void {
  const { demo } = api
  const polls = pollsOf(demo)

  function votersOf(body: Fields, { item, concernedIDs }: PollHost, before: number[] = []): number[] {
    const ofGroups = body.numbers('groupRecipients').flatMap((ID) => membersOfGroup(demo, ID))
    // Code -1 keeps the voters from before an edit; for a new poll that list is empty. Somebody
    // who is both named and in a chosen group is counted once.
    const byCode: Partial<Record<number, number[]>> = {
      [-1]: before,
      0: membersOfZub(demo, item.zubID).map(({ ID }) => ID),
      3: [...body.numbers('recipients'), ...ofGroups.map(({ ID }) => ID)],
      4: concernedIDs,
    }
    return [...new Set(byCode[body.number('recipientChoice')] ?? badRequest('unknown recipientChoice'))]
  }

  function contentOf(body: Fields, kept: DemoPoll['answers'] = []) {
    const texts = body
      .list('answers')
      .map(String)
      .filter((text) => text.trim())
    // Kept answers hold on to their IDs, by which votes refer to them, and come first. They count
    // towards the two required, so one kept and one new will do, while blank texts have been
    // dropped already.
    const answers = [...kept, ...texts.map((text) => ({ ID: nextPollID(demo), text }))]
    if (!body.has('title') || answers.length < 2) badRequest('a title and two answers are required')
    return {
      title: body.text('title'),
      text: body.text('text', ''),
      answers,
      choice: body.number('choice') || body.number('multipleChoice', 0),
      anonymous: body.flag('anonymous'),
      deadline: body.number('deadline', 0) || null,
      reminder: body.flag('reminder') ? timeOfText(body.text('reminderDate')) : null,
    }
  }

  api.post(`${area}/poll/create`, (call) => {
    const host = hostOf(call)
    // Comes before the poll is set, which would otherwise replace the existing one along with its
    // votes.
    if (polls.has(host.key)) refuse('This post has a poll already.')
    polls.set(host.key, {
      ...contentOf(call.body),
      ID: nextPollID(demo),
      createrID: call.userID,
      createTime: now(),
      replies: [],
      voterIDs: votersOf(call.body, host),
    })
    return { success: true }
  })

  function change(
    action: string,
    who: 'owner' | 'anybody',
    apply: (poll: DemoPoll, call: Call, host: PollHost) => void,
  ) {
    api.post(`${area}/poll/${action}`, (call) => {
      const host = hostOf(call)
      const poll = polls.get(host.key) ?? refuse('This poll has been deleted.')
      // Apart from an edit, a request must name the poll it means. A phone that still shows a
      // deleted poll thus cannot vote in the one that has taken its place.
      if (action !== 'edit' && call.body.number('pollID') !== poll.ID) refuse('This poll has been deleted.')
      if (who === 'owner' && ![poll.createrID, host.item.authorID].includes(call.userID))
        refuse('no permission')
      apply(poll, call, host)
      return { success: true }
    })
  }

  change('edit', 'owner', (poll, { body }, host) => {
    // Maps the IDs of the answers that stay to their texts. A reworded answer keeps its votes; one
    // that is missing here goes, and its votes with it.
    const still = body.record('stillAnswers')
    const kept = poll.answers.filter(({ ID }) => still.has(String(ID)))
    Object.assign(
      poll,
      contentOf(
        body,
        kept.map(({ ID }) => ({ ID, text: still.text(String(ID)) })),
      ),
    )
    // Has to precede the filter below, which drops the votes of members who are no longer voters.
    poll.voterIDs = votersOf(body, host, poll.voterIDs)
    poll.replies = poll.replies.filter(
      ({ userID, answerID }) =>
        !body.flag('deleteReplies') && poll.voterIDs.includes(userID) && still.has(String(answerID)),
    )
  })

  change('delete', 'owner', (_poll, _call, { key }) => void polls.delete(key))

  change('vote', 'anybody', (poll, { body, userID }) => {
    const picked = poll.answers.filter(({ ID }) => body.numbers('answer').includes(ID))
    if (!poll.voterIDs.includes(userID) || (poll.deadline && poll.deadline < now()))
      refuse('You cannot vote.')
    // A `choice` of 0 sets no limit; with 2, picking three is refused.
    if (poll.choice && picked.length > poll.choice) refuse('Too many answers.')
    const votes = picked.map(({ ID }) => ({ userID, answerID: ID, createTime: now() }))
    // A new vote replaces the member's earlier ones, so picking nothing withdraws them.
    poll.replies = [...poll.replies.filter((vote) => vote.userID !== userID), ...votes]
  })

  change('sendReminder', 'anybody', (poll, { body, userID }, { item }) => {
    // IDs of members who are not voters are passed over without an error.
    const reminded = body.numbers('recipientIDs').filter((ID) => poll.voterIDs.includes(ID))
    notify(demo, reminded, item, { actorID: userID, actionType: 'pollReminder', text: 'reminds you to vote' })
  })
}
