/*
 * Serves the reaction types with their pictures, and lets members react to moments and to
 * comments. Both subjects share the handlers in serve and differ only in the path and in the field
 * from which keyOf builds the key.
 */
import type { Api } from '../api'
import type { Fields } from '../fields'
import { markRead } from '../notifications/notify'
import { badRequest } from '../refusals'
import { embedReactions, reactionsTo, type ReactionKey } from './store'
import { reactionTypes } from './types'

export function reactionRoutes(api: Api): void {
  const { demo } = api

  api.get('moments/reactions/types', () => ({
    success: true,
    data: reactionTypes.map(({ id, name, iconUrl }) => ({ id, name, iconUrl })),
  }))
  for (const { iconUrl, picture } of reactionTypes) {
    api.open.get(iconUrl.slice(1), ({ response }) => response.type('svg').send(picture))
  }

  function serve(base: string, keyOf: (subject: Fields) => ReactionKey): void {
    api.post(`${base}/react`, ({ body, userID }) => {
      const type =
        reactionTypes.find(({ id }) => id === body.number('reactionTypeID')) ?? badRequest('unknown type')
      // The map holds one type per member, so a second reaction replaces the first.
      reactionsTo(demo, keyOf(body)).set(userID, type.id)
      // Reacting to a comment also marks its moment as read, so the body needs subjectID beside
      // commentID.
      markRead(demo, userID, { itemType: 'moment', itemID: body.number('subjectID') })
      return { success: true, data: embedReactions(demo, keyOf(body), userID) }
    })

    api.post(`${base}/unreact`, ({ body, userID }) => {
      // Without an earlier reaction this changes nothing and still succeeds.
      reactionsTo(demo, keyOf(body)).delete(userID)
      return { success: true, data: embedReactions(demo, keyOf(body), userID) }
    })

    api.get(`${base}/users/:subjectID`, ({ query }) => ({
      success: true,
      data: [...reactionsTo(demo, keyOf(query))].map(([subjectID, id]) => ({
        subjectID,
        reactionType: { id },
      })),
    }))
  }

  serve('moments/reactions', (subject) => `moment:${subject.number('subjectID')}`)
  serve('moments/reactions/comments', (subject) => `comment:${subject.number('commentID')}`)
}
