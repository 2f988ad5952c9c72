/*
 * Crosses a table of endings with the names of things that can be created or written, and declares
 * one test for each pair. Some of the table's lists are filtered from the support rows by their
 * flags, others are spelled out by name. Each name is turned back into its row, whose login and
 * address open the app before the ending's own function takes over.
 */
import { creations, type Creation } from '../support/creations'
import { endings } from '../support/endings'
import { addressIn } from '../support/screens'
import { logIn, test } from '../support/test'
import { writes } from '../support/writes'

const namesOf = (rows: Creation[]) => rows.map(({ name }) => name)

const threads = namesOf(writes.filter(({ isInThread }) => isInThread))
const sheets = namesOf(writes.filter(({ isSheet }) => isSheet))

/**
 * These rows go to four of the endings, while creations without `list` go to the one about a lost
 * first answer. Changing `list` on a row therefore changes which tests it gets.
 */
const frequent = namesOf(creations.filter(({ list }) => list))

/** The forms that keep no drafts. */
const undrafted = [
  ...['a repair order', 'a guest request', 'a complaint', 'a moment', 'an asset'],
  ...['a reading', 'a profile', 'feedback'],
]

/** Each way to end, with all that has a way of its own to go wrong there. */
const table: Record<keyof typeof endings, string[]> = {
  'can be left on its way, and mended if it is refused': [...undrafted, ...threads, ...sheets],
  'is there once and as it was last, although the first answer was lost': [
    ...namesOf(creations.filter(({ list }) => !list)),
    ...threads,
  ],
  'is done with by itself once the line is back after a lost answer, wherever its member is': [
    ...frequent,
    'a comment',
  ],
  'is there as often as it was sent, whatever gets lost, and nobody is asked': frequent,
  'is there once though others that say the same were made before it was taken up the next morning': frequent,
  'is there for each of two rooms that it was sent for in the same words': [
    'a repair order',
    'an appointment',
  ],
  'is there for each of two rooms, though the app has ended before it is sent again': [
    'a guest request',
    'an item',
    'an asset',
  ],
  'is there once, where a colleague has moved it before it is sent again': namesOf(
    creations.filter(({ place }) => place),
  ),
  'is there once and nobody is asked, though the server has ended the session in the middle of the save': [
    ...frequent,
    'a comment',
  ],
  'outlasts the app, and is there once': ['a reading', ...threads],
  'takes what is typed on as the next one': ['a comment', 'a message to a guest', 'a chat message'],
  'goes out by itself after its member has left': [
    'a chat message',
    'a checklist answer',
    "a photo for a checklist's point",
  ],
}

for (const ending of Object.keys(endings) as (keyof typeof endings)[]) {
  for (const name of table[ending]) {
    // Creations are searched first, so they win if a name stands in both lists. A name without a
    // row throws while the tests are still being declared, before one of them can run.
    const way = [...creations, ...writes].find((one) => one.name === name)
    if (!way) throw new Error(`There is no row for ${name}`)

    test(`${name}: ${ending}`, async ({ page, server }) => {
      // The address is resolved against this test's own server, and the ending gets the same one
      // that the login opened.
      const address = addressIn(server.demo, way.address)
      await logIn(page, way.login, address)
      await endings[ending](page, way, address, server.demo)
    })
  }
}
