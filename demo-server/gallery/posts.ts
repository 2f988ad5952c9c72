import type { Api } from '../api'
import { HOUR, now } from '../clock'
import { seedThread } from '../comments/seed'
import { serveComments } from '../comments/serveComments'
import { countComments, embedComments, threadOf } from '../comments/store'
import { USER, ZUB } from '../hotel/ids'
import { servePolls } from '../polls/servePolls'
import { embedPoll, nextPollID, pollsOf } from '../polls/store'
import { embedReactions, reactionsTo } from '../reactions/store'
import { refuse } from '../refusals'
import type { Demo } from '../state'

const { manager, reception, technician, attendant, supervisor, dispatcher } = USER

const ID = 1
/** The member under whose ID an outside guest writes. */
const GUEST = 9000
const TEAM = [manager, reception, technician, attendant, supervisor, dispatcher]
const POSTS = [
  ['news', 'news', 'Our staff party'],
  ['ideas', 'idea', 'A quieter breakfast room'],
  ['handover', 'handover', 'A guest asks about parking'],
  ['moments', 'moment', 'A hundred rooms before noon. Thank you, housekeeping!'],
] as const

function seedPosts(demo: Demo, createTime: number): void {
  const answers = ['Bowling and pizza', 'A boat trip', 'A cooking class'].map((text) => ({
    ID: nextPollID(demo),
    text,
  }))
  const votes = [[reception], [technician, supervisor], []]
  pollsOf(demo).set(`news:${ID}`, {
    ...{
      ID: nextPollID(demo),
      createrID: manager,
      createTime,
      deadline: createTime + 96 * HOUR,
      reminder: null,
    },
    ...{
      title: 'What shall we do for the staff party?',
      text: 'The hotel pays.',
      choice: 2,
      anonymous: false,
    },
    answers,
    voterIDs: TEAM,
    replies: answers.flatMap(
      ({ ID }, index) => votes[index]?.map((userID) => ({ userID, answerID: ID, createTime })) ?? [],
    ),
  })

  reactionsTo(demo, `moment:${ID}`).set(reception, 1).set(technician, 1).set(attendant, 2)
  seedThread(demo, threadOf(demo, `moments:${ID}`), createTime, [
    [reception, 'Not one guest had to wait today.'],
  ])
  seedThread(demo, threadOf(demo, `handover:${ID}`, 'BOT'), createTime, [
    [GUEST, 'Hello, can I park a camper van at the hotel?'],
    [reception, 'The garage is two metres high, but there is room in the yard. Shall I keep it for you?'],
    [GUEST, 'Yes, please. We arrive on Friday.'],
  ])
}

/** One post of each kind, to carry the component gallery's polls, reactions and guest chat. */
export function samplePostRoutes(api: Api): void {
  const { demo } = api
  const createTime = now() - 5 * HOUR
  seedPosts(demo, createTime)

  for (const [area, itemType, title] of POSTS) {
    const key = `${area}:${ID}` as const
    const item = { itemType, itemID: ID, zubID: ZUB.city, title, authorID: manager, createTime }
    const hostOf = (subjectID: number) =>
      subjectID === ID ? { key, item, concernedIDs: TEAM } : refuse('not found')
    const commentsFor = (viewerID: number) => ({
      commentCount: countComments(demo, key),
      commentsClosed: !threadOf(demo, key).isOpen,
      commentPool: embedComments(demo, key, viewerID, (comment) => ({
        subjectReactionPool: embedReactions(demo, `comment:${comment.ID}`, viewerID),
      })),
    })

    api.get(`gallery/posts/${area}`, ({ userID }) => ({
      ID,
      title,
      ...commentsFor(userID),
      poll: embedPoll(demo, key, userID),
      ...(area === 'moments' && { subjectReactionPool: embedReactions(demo, `moment:${ID}`, userID) }),
      ...(area === 'handover' && { facebookUser: GUEST, messengerInformation: { userName: 'Mira Holm' } }),
    }))

    serveComments(api, area, ({ body, userID }) => ({
      ...hostOf(body.number('subjectID')),
      mayClose: userID === manager,
      answer: () => (body.flag('includeMoment') ? { moment: commentsFor(userID) } : {}),
    }))
    if (area !== 'moments') servePolls(api, area, ({ body }) => hostOf(body.number('subjectID')))
  }
}
