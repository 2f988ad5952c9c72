/*
 * Opens one screen after another and fails if a screen sends the same request twice. Every read of
 * an item is answered with a changed title, so what the phone has stored never equals what it
 * receives, which is when a second read would be tempting. Each screen is opened from home two
 * times in a row, first new and then known.
 */
import { dataTypesOf } from '../../demo-server/types/dataTypes'
import { tasksOf } from '../../demo-server/tasks/store'
import { awaitRequests } from '../support/awaitRequests'
import { screens } from '../support/screens'
import { expect, logIn, test } from '../support/test'

const ITEM_READS = /(tasks2|calendar2|assetManagement)\/detail|(news|ideas|handover|article)\.json\/\d+$/
/**
 * Keeps the manager's screens whose address is looked up in the demo and whose name speaks of an
 * item. The chat contacts are let in by name, whatever the form of their address.
 */
const OPENED = screens.filter(({ login, address, name }) => {
  const isItem = typeof address === 'function' && /order|request|task|article|news|idea|handover/.test(name)
  return login === 'manager' && (name === 'chat contacts' || (isItem && !/new|edit|copy/.test(name)))
})

test('what opens asks for nothing twice, though it has changed since the phone has seen it', async ({
  page,
  server: { demo },
}) => {
  const [dataTypeID] = dataTypesOf(demo).types.keys()
  for (const { type, passed } of tasksOf(demo)) if (type === 'REPAIR') Object.assign(passed, { dataTypeID })
  await logIn(page, 'manager', '/chat')
  // With its first connection, the chat reads anew what it may have missed.
  await awaitRequests(page)
  let changes = 0
  await page.route(ITEM_READS, async (route) => {
    const response = await route.fetch()
    // Puts a rising number in front of the first title in the answer: Fire drill becomes 1 Fire
    // drill, at the next read 2 Fire drill.
    const body = (await response.text()).replace(/"title":"/, `$&${++changes} `)
    await route.fulfill({ response, body })
  })
  const asked: string[] = []
  const twice: string[] = []
  page.on('request', (request) => {
    const isOfScreen = !request.url().includes('ids-with-unread-messages')
    // The body belongs to the key, so two posts to one address with different contents do not
    // count as the same request.
    if (isOfScreen) asked.push(`${request.url()} ${request.postData()}`)
  })

  for (const { address } of OPENED) {
    const target = typeof address === 'string' ? address : address(demo)
    for (const round of ['new', 'known']) {
      await page.goto('/#!/home')
      await awaitRequests(page)
      // Emptied only after home has come to rest, so that its requests are not held against the
      // screen.
      asked.length = 0
      await page.goto(`/#!${target}`)
      await awaitRequests(page)
      // Keeps each request that already stands further ahead: of A, B, A the last one stays, as
      // its first place is 0 and its own is 2.
      const again = asked.filter((request, index) => asked.indexOf(request) < index)
      twice.push(...again.map((request) => `${target}, ${round}: ${request}`))
    }
  }
  expect(twice).toEqual([])
})
