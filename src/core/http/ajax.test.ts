/*
 * Runs `ajax` and `fitImage` against a replaced `fetch`, so that session headers, the count of
 * running requests and localStorage take part as they do in the app. `fakeServer` both scripts the
 * answers and records what was sent. Cached reads are watched through `deliveries`, which returns
 * what a read gave once its answer has had time to be stored.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { afterPaint } from '@/lib/dom/afterPaint'
import { ajax, placeOfEntry } from './ajax'
import { fakeServer } from './fakeServer'
import { fitImage } from './fitImage'
import { transport } from './transport'

const offline = () => Promise.reject(new TypeError('Failed to fetch'))

beforeEach(() => {
  localStorage.clear()
  // Emptying localStorage is not enough: this also drops the passing answers and the asking times,
  // by which `cachedRead` decides whether an answer is too old to store.
  ajax.setUID()
})

test('session headers go to the API and nowhere else', async () => {
  const seen = fakeServer(() => ({}))
  ajax.setSI('secret')

  await ajax('https://app.quivora.example/zub.json').get()
  await ajax('https://evil.test/?https://app.quivora.example/').get()
  await transport.send({ method: 'GET', url: 'https://evil.test/' })

  expect(seen.map(({ headers }) => headers.get('X-Si'))).toEqual(['secret', 'secret', null])
  expect(seen[0]?.path).toBe('zub.json')
  // The second went to the API too: a path that merely contains the base is still prefixed with it.
  expect(seen[1]?.path).toBe('https://evil.test/?https://app.quivora.example/')
})

test.each([
  ['a dropped connection', offline, -1],
  ['a server error', () => new Response('{"error":"boom"}', { status: 500 }), 500],
  ['cut-off JSON', () => new Response('{"zubs":['), 200],
  ["the wifi's login page", () => new Response('<html>'), 200],
])('%s fails the request, ends the count and leaks no input', async (_, respond, status) => {
  fakeServer(respond)
  const request = ajax('user/json-login?token=hunter2').post({ password: 'hunter2' })
  // `send` counts before its first await, so the request shows here although no answer can have
  // come yet.
  expect(ajax.getSync()).toBe(1)

  const failure: unknown = await request.catch((error: unknown) => error)

  expect(failure).toMatchObject({ status })
  expect(String(failure) + JSON.stringify(failure)).not.toContain('hunter2')
  expect(ajax.getSync()).toBe(0)
})

describe('cached reads', () => {
  async function deliveries(read: UpdatingPromise<unknown>) {
    const seen: unknown[] = []
    void read.each(
      (answer) => seen.push(answer),
      () => seen.push('failed'),
    )
    await vi.waitUntil(() => ajax.getSync() === 0)
    // An answer is stored after the frame that shows it.
    await afterPaint()
    return seen
  }

  test('give the stored answer, then the fresh one; refusals, blanks and failures leave the store alone', async () => {
    const answers = [() => ({ v: 1 }), () => ({ v: 2 }), () => ({ success: false }), () => ({}), offline]
    fakeServer(() => answers.shift()?.())

    expect(await deliveries(ajax('list').getc())).toEqual([{ v: 1 }])
    expect(await deliveries(ajax('list').getc())).toEqual([{ v: 1 }, { v: 2 }])
    // The refusal reaches the reader but not the store, so the next read still starts with v 2.
    expect(await deliveries(ajax('list').getc())).toEqual([{ v: 2 }, { success: false }])
    expect(await deliveries(ajax('list').getc())).toEqual([{ v: 2 }, {}])
    expect(await deliveries(ajax('list').getc())).toEqual([{ v: 2 }, 'failed'])
  })

  test('of the entries that were opened, the phone keeps the last hundred', async () => {
    fakeServer(({ body }) => body)
    const open = (ID: number) => ajax('detail', { place: placeOfEntry('detail', ID) }).postc({ ID })
    // IDs 1 to 102 fall on 100 places, as 101 and 102 take those of 1 and 2.
    for (let ID = 1; ID < 102; ID++) void open(ID)
    await deliveries(open(102))
    expect(localStorage.length).toBe(100)
    expect(await deliveries(open(102))).toHaveLength(2)
    // Place `detail/2` now holds the answer about 102, so its `of` does not match and only the
    // fresh answer comes.
    expect(await deliveries(open(2))).toHaveLength(1)
  })

  test('are kept apart by posted data, and by the member who asked', async () => {
    fakeServer(({ body }) => body)
    ajax.setUID(7)
    const reads = [ajax('list').postc({ page: 1 }), ajax('list').postc({ page: 2 })]
    // The member changes while both reads run. Their keys must still begin with 7, because
    // `cachedRead` picks its cache when it is called.
    ajax.setUID(8)
    await Promise.all(reads)
    // The reads resolve before their answers are stored, which waits for a painted frame.
    await vi.waitUntil(() => localStorage.length > 1)

    expect(Object.keys(localStorage)).toEqual(['7list{"page":1}', '7list{"page":2}'])
  })
})

test("fitImage passes the file's signature on and asks for device pixels", () => {
  // At this ratio, 100 CSS pixels become width=200.
  vi.stubGlobal('devicePixelRatio', 2)
  expect(fitImage('a/b.jpg?h=1&i=2', 100)).toBe(
    'https://app.quivora.example/components/default/ressourceServer/fitImage.php?cut=1&file=a/b.jpg&h=1&i=2&zoom=1&width=200',
  )
})
