/*
 * Registers the endpoints that look tags up, assign, link, empty and create them. Changes to an
 * existing tag pass tagToEdit first, which refuses before anything is written. A tag holds its own
 * location and articles, but its asset links lie in the asset state under its code, so emptying a
 * tag has to touch both.
 */
import type { Api, Call } from '../api'
import { assetsOf } from '../assets/seed'
import { hasRight, memberOf } from '../hotel/hotel'
import { refuse } from '../refusals'
import { addTag, smartTagsOf, tagOf, type DemoTag } from './seed'
import { rightsOnTag, tagToWire } from './toWire'

const KINDS = ['roomLocation', 'article', 'asset'] as const

export function smartTagRoutes(api: Api): void {
  const { demo } = api

  function tagToEdit({ body, userID }: Call): DemoTag {
    const tag = smartTagsOf(demo).find(({ ID }) => ID === body.number('tagID')) ?? refuse('tag not found')
    return rightsOnTag(demo, tag, userID).edit ? tag : refuse('no access')
  }

  function zubToEdit({ body, userID }: Call): number {
    const zubID = body.number('zubID')
    return hasRight(memberOf(demo, userID), zubID, 'tag', 'edit') ? zubID : refuse('no access')
  }

  function unlinkAssets({ code }: DemoTag, assetID?: number): void {
    const state = assetsOf(demo)
    // Without an assetID, each link is compared with its own, so all links of this code go; with
    // one, only that pair does.
    state.tags = state.tags.filter((link) => link.code !== code || link.assetID !== (assetID ?? link.assetID))
  }

  function setLink(call: Call, isLinked: boolean) {
    const tag = tagToEdit(call)
    const kind = call.body.oneOf('objType', KINDS)
    const objID = call.body.number('objID')
    if (kind === 'roomLocation') tag.locationID = isLinked ? objID : 0
    else if (kind === 'article') {
      // Taking the ID out first prevents duplicates: linking 1 to [1, 3] gives [3, 1].
      tag.articleIDs = tag.articleIDs.filter((ID) => ID !== objID).concat(isLinked ? objID : [])
    } else {
      unlinkAssets(tag, objID)
      const state = assetsOf(demo)
      if (isLinked) state.tags.push({ ID: ++state.lastID, assetID: objID, code: tag.code })
    }
    return { success: true }
  }

  api.post('mobileTags/get', ({ body, userID }) =>
    tagToWire(demo, tagOf(demo, body.text('type'), body.text('code')), userID),
  )
  // Both checks run before Object.assign writes, so the member needs the edit right for the tag as
  // it is and for the zub it moves to.
  api.post('mobileTags/setZubID', (call) =>
    tagToWire(demo, Object.assign(tagToEdit(call), { zubID: zubToEdit(call) }), call.userID),
  )
  api.post('mobileTags/addMetaObject', (call) => setLink(call, true))
  api.post('mobileTags/deleteMetaObject', (call) => setLink(call, false))
  api.post('mobileTags/resetTag', (call) => {
    // The code survives the reset, and unlinkAssets needs it to find the links.
    unlinkAssets(Object.assign(tagToEdit(call), { zubID: 0, locationID: 0, articleIDs: [] }))
    return { success: true }
  })
  api.post('mobileTags/createEmpty', ({ userID }) => tagToWire(demo, addTag(demo, {}), userID))
  api.post('mobileTags/createTags', (call) => {
    const zubID = zubToEdit(call)
    return { success: true, tags: { [zubID]: [tagToWire(demo, addTag(demo, { zubID }), call.userID)] } }
  })
}
