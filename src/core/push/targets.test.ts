/*
 * Tables of inputs and the targets they must lead to, for addresses that open the app and for the
 * data of a tapped push. Null stands for an input that leads nowhere.
 */
import { expect, it } from 'vitest'
import { deepLinkTarget } from './deepLinkTarget'
import { pushTarget } from './pushTarget'

it.each([
  ['quivora://fwd/12', { actionID: '12' }],
  ['quivora://restart/fwd/12', { actionID: '12' }],
  ['https://city.quivora.example/fwd/12', { actionID: '12' }],
  ['quivora://tag.vessup.example/A?B', { route: '/mobileTag/vessup/code/A%3FB' }],
  ['quivora://saml', { route: '/login/sso' }],
  ['quivora://oauth/token/no%20access', { route: '/login/sso?appToken=token&error=no%20access' }],
  ['quivora://oauth/a&username=b', { route: '/login/sso?appToken=a%26username%3Db' }],
  ['quivora://fwd', null],
  ['https://city.quivora.example/news/12', null],
  ['', null],
])('leads from the address "%s"', (address, target) => {
  expect(deepLinkTarget(address)).toEqual(target)
})

it.each([
  ['{"itemID":5,"itemType":"news","actionID":9}', { item: { itemID: 5, itemType: 'news', actionID: 9 } }],
  [{ actionID: 9 }, { actionID: 9 }],
  [{ headline: 'Hello' }, null],
  ['{"itemID":', null],
  [undefined, null],
])('leads from a push with the data %j', (additionalData, target) => {
  // A text is parsed as JSON first, and one that is cut off counts as no data. In the first row
  // `itemID` 5 wins over `actionID` 9, so the whole record becomes the item.
  expect(pushTarget({ additionalData })).toEqual(target)
})
