import { beforeEach, expect, test, vi } from 'vitest'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { HttpFailure, type HttpAnswer } from '@/core/http/request'
import { toStamp } from '@/lib/dates/stamps'
import { user } from '@/core/session/user'
import { createOnce } from './sendOnce'

interface Entry {
  ID: number
  createrID: number
  createTime: number
}

const failure = (answer?: Partial<HttpAnswer>) =>
  new HttpFailure(
    { method: 'POST', url: 'news/create' },
    answer && { status: 0, data: null, headers: new Headers(), ...answer },
  )
const now = () => toStamp(new Date())

let listed: Entry[]
beforeEach(() => (listed = []))

const entry = (ID: number, facts: Partial<Entry> = {}): Entry => ({
  ID,
  createrID: 0,
  createTime: 0,
  ...facts,
})
const own = (ID: number) => entry(ID, { createrID: user.get().ID, createTime: now() })
const lose = () => Promise.reject(failure())

function openForm() {
  const form = { title: 'Frost' }
  const find = vi.fn((isArrival: (one: Entry) => boolean, _sent: typeof form) =>
    Promise.resolve(listed.find(isArrival)),
  )
  const save = vi.fn((arrived?: Entry) => Promise.resolve(arrived ?? entry(71)))
  const present = () => [{ ID: 60 }]
  const contents = () => form
  const sendOnce = createOnce({
    kind: () => 'news',
    contents,
    idOf: ({ ID }: Entry) => ID,
    find,
    save,
    present,
  })
  return { form, find, save, sendOnce }
}

test.each<[string, (me: number) => Partial<Entry>, boolean]>([
  ['of the member, made since', (createrID) => ({ createrID }), true],
  ["a colleague's", () => ({ createrID: 999 }), false],
  ['older', (createrID) => ({ createrID, createTime: now() - 3600 }), false],
  ['one that was there before', (createrID) => ({ createrID, ID: 60 }), false],
])(
  'after a lost answer an entry that is %s is taken for the one that was sent: %s',
  async (_, facts, isTaken) => {
    const { save, sendOnce } = openForm()
    save.mockImplementationOnce(lose)
    await expect(sendOnce()).rejects.toBeInstanceOf(LostAnswer)
    listed = [{ ...own(70), ...facts(user.get().ID) }]
    save.mockClear()
    expect((await sendOnce()).ID).toBe(isTaken ? 70 : 71)
    expect(save).toHaveBeenCalledTimes(isTaken ? 0 : 1)
    // What comes after that is another entry.
    save.mockClear()
    expect((await sendOnce()).ID).toBe(71)
    expect(save).toHaveBeenCalledOnce()
  },
)

test('what has changed since is saved as a change of the entry, which is looked for as it was sent', async () => {
  const { form, find, save, sendOnce } = openForm()
  save.mockImplementationOnce(lose)
  await sendOnce().catch(() => undefined)
  listed = [own(72)]

  form.title = 'Black ice'
  save.mockImplementationOnce(lose)
  await expect(sendOnce()).rejects.toBeInstanceOf(LostAnswer)
  expect(find.mock.lastCall?.[1]).toEqual({ title: 'Frost' })
  // The server may have the change by now, so taking it back is another one.
  form.title = 'Frost'
  expect((await sendOnce()).ID).toBe(72)
  expect(save.mock.calls.map(([arrived]) => arrived?.ID)).toEqual([undefined, 72, 72])
})

test('an entry that the phone knows to be saved is not taken for another one with the same words', async () => {
  const first = openForm()
  first.save.mockResolvedValueOnce(own(80))
  await first.sendOnce()
  const { save, sendOnce } = openForm()
  save.mockImplementationOnce(lose)
  await sendOnce().catch(() => undefined)
  listed = [own(80)]
  expect((await sendOnce()).ID).toBe(71)
})

test('a gateway that has waited in vain for the server is a lost answer', async () => {
  const { save, sendOnce } = openForm()
  save.mockRejectedValueOnce(failure({ status: 504 }))
  await expect(sendOnce()).rejects.toBeInstanceOf(LostAnswer)
})

test('nothing is looked for after an error of the server', async () => {
  const { find, save, sendOnce } = openForm()
  const refusal = failure({ status: 500 })
  save.mockRejectedValueOnce(refusal)
  await expect(sendOnce()).rejects.toBe(refusal)
  await sendOnce()
  expect(find).not.toHaveBeenCalled()
})
