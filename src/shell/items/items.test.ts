/*
 * Checks how an item's type leads to a route, a list, an icon and a name. The tests share one zub,
 * put into the store before the first of them, whose single task tool goes by three spellings: its
 * key `lost`, its type `TOOL2` and the `tmTool2Event` of its notifications. Nothing resets the
 * store in between, so a test that changed it would affect those after it.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import { getAreaURL } from './areaUrl'
import { getIconChar } from './iconChar'
import type { ItemRef } from './itemRef'
import { getItemURL } from './itemUrl'
import { getTypeName } from './typeName'

beforeAll(() => {
  const names = { name: 'Lost', titleDetail: 'Find', titleListing: 'Finds' }
  const tool = {
    ...names,
    key: 'lost',
    v2_tasks_type: 'TOOL2',
    notificationItemType: 'tmTool2Event',
    baseCtrl: '',
    productName: '',
    accessedType: '',
  }
  // These two parts form the host in the expected admin addresses, `//city.hotel.test`.
  const host = { subDomain: 'city', domain: 'hotel.test' }
  // Only zub 1 exists, so the item of zub 9 below stands for an unknown zub and must give no
  // route.
  zubs.set({ 1: { ID: 1, name: 'City', products: [], users: {}, groups: {}, tmTools: [tool], ...host } })
})

describe('getItemURL', () => {
  // The ID `../user?x` has to come out encoded, so that an ID can neither climb to another route
  // nor add a query. The type `constructor` must not match a built-in property; it ends at the
  // user's page.
  it.each<[ItemRef, string]>([
    [{ type: 'news', ID: 7 }, '/news/detail/7'],
    [{ itemType: 'news', itemID: '../user?x' }, '/news/detail/..%2Fuser%3Fx'],
    [{ itemType: 'news' }, ''],
    [{ itemType: 'task' }, '/tasks/detail/0/0'],
    [{ itemType: 'walk', info: { taskID: 5, dayID: 2 } }, '/tasks/detail/5/2'],
    [{ itemType: 'repair', taskID: 5, dayID: 3 }, '/repair/detail/5/0'],
    [{ itemType: 'handover', itemID: 3, info: { guestComm: 1 } }, '/handover/detail/3/chat'],
    [{ itemType: 'moment', itemID: 12 }, '/moments/12'],
    [{ itemType: 'moment', itemID: 12, actionTypes: ['addMomentLoginSummary'] }, '/moments'],
    [{ itemType: 'user', itemID: 1, ID: 2 }, '/user/detail/2'],
    [{ itemType: 'Quivora\\Chat\\Entity\\MessageV2', itemID: 1, chatID: 4 }, '/chat/4'],
    [{ itemType: 'user_moderation', info: { objectType: 'comment.idea', ID: 4 } }, '/ideas/detail/4'],
    [{ itemType: 'backup', zubID: 1, headline: 'Weekly BACKUP' }, '//city.hotel.test/#!/admin/backup'],
    [
      { itemType: 'zub', zubID: '1', actionTypes: ['reject', 'deviceApproval'] },
      '//city.hotel.test/#!/admin/devices',
    ],
    [{ itemType: 'zub', zubID: 9, actionTypes: ['reject'] }, ''],
    [
      { itemType: 'collectiveTask', actionTypes: ['reject', 'collectiveTaskExpired'] },
      '/tasks?state=expired&periodStart=01.01.2012',
    ],
    [{ itemType: 'TOOL2', taskID: 5, dayID: 1 }, '/tmTool/lost/detail/5/1'],
    [{ itemType: 'tmTool2Event', userID: 9, info: { taskID: '5', dayID: '1' } }, '/tmTool/lost/detail/5/1'],
    [{ itemType: 'taskIDMatchDbObject', info: { type: 'lost', taskID: 5 } }, '/tmTool/lost/detail/5/0'],
    [{ itemType: 'constructor', userID: 9 }, '/user/detail/9'],
    [{ itemType: 'unheardOf' }, ''],
  ])('%j opens "%s"', (item, route) => {
    expect(getItemURL(item)).toBe(route)
  })
})

it('finds the list of a type, of a task tool, and else the home screen', () => {
  expect(['repairEvent', 'TOOL2', 'unheardOf'].map(getAreaURL)).toEqual(['/repair', '/tmTool/lost', '/home'])
})

it('gives a template the icon of what it makes', () => {
  expect(['REPAIR_TEMPLATE', 'GUEST_TEMPLATE'].map(getIconChar)).toEqual(['\uE602', '\uE929'])
})

it('names types in the plural only from two on', () => {
  // Zero counts as singular. `tmTool2Event` is asked for without a count, which then is 1 and
  // gives `Find`, while `lost` with 2 gives the listing title `Finds`.
  const names = [
    getTypeName('task', 0),
    getTypeName('task', 2),
    getTypeName('lost', 2),
    getTypeName('tmTool2Event'),
    getTypeName('unheardOf'),
  ]
  expect(names).toEqual(['Task', 'Tasks', 'Finds', 'Find', ''])
})
