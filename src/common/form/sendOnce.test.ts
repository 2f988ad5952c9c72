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

function openForm() {
  const find = vi.fn((isArrival: (entry: Entry) => boolean) => Promise.resolve(listed.find(isArrival)))
  return { find, sendOnce: createOnce<Entry>({ kind: () => 'news', idOf: ({ ID }) => ID, find }) }
}

test.each<[string, (me: number) => Partial<Entry>, boolean]>([
  ['of the member, made since', (createrID) => ({ createrID }), true],
  ["a colleague's", () => ({ createrID: 999 }), false],
  ['older', (createrID) => ({ createrID, createTime: now() - 3600 }), false],
])(
  'after a lost answer an entry that is %s is taken for the one that was sent: %s',
  async (_, facts, isTaken) => {
    const { sendOnce } = openForm()
    await expect(sendOnce(() => Promise.reject(failure()))).rejects.toBeInstanceOf(LostAnswer)
    listed = [{ ID: 70, createrID: 0, createTime: now(), ...facts(user.get().ID) }]
    const send = vi.fn(() => Promise.resolve({ ID: 71, createrID: 0, createTime: 0 }))
    const prepare = vi.fn(() => Promise.resolve())
    expect((await sendOnce(send, prepare)).ID).toBe(isTaken ? 70 : 71)
    for (const step of [prepare, send]) expect(step).toHaveBeenCalledTimes(isTaken ? 0 : 1)
    // What comes after that is another entry.
    send.mockClear()
    expect((await sendOnce(send)).ID).toBe(71)
    expect(send).toHaveBeenCalledOnce()
  },
)

test('an entry that the phone knows to be saved is not taken for another one with the same words', async () => {
  const saved = { ID: 80, createrID: user.get().ID, createTime: now() }
  await openForm().sendOnce(() => Promise.resolve(saved))
  const { sendOnce } = openForm()
  await sendOnce(() => Promise.reject(failure())).catch(() => undefined)
  listed = [saved]
  expect((await sendOnce(() => Promise.resolve({ ...saved, ID: 81 }))).ID).toBe(81)
})

test('a gateway that has waited in vain for the server is a lost answer', async () => {
  const { sendOnce } = openForm()
  const timeout = failure({ status: 504 })
  await expect(sendOnce(() => Promise.reject(timeout))).rejects.toBeInstanceOf(LostAnswer)
})

test('nothing is looked for after an error of the server', async () => {
  const { find, sendOnce } = openForm()
  const refusal = failure({ status: 500 })
  await expect(sendOnce(() => Promise.reject(refusal))).rejects.toBe(refusal)
  await sendOnce(() => Promise.resolve({ ID: 90, createrID: 0, createTime: 0 }))
  expect(find).not.toHaveBeenCalled()
})
