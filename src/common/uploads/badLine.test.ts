/*
 * Plays random sequences of member actions against a fake server that drops requests, answers and
 * tickets, then compares three lists of titles: what a save would store, what the form shows and
 * what the member expects. Each seed sets up its own server and form, runs 15 steps, mends the
 * line and retries until the form is complete. All the waiting runs on fake timers, which the test
 * has to push forward while a round is going on.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { fakeServer, type SeenRequest } from '@/core/http/fakeServer'
import { dialogs } from '@/platform/dialogs'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import { uploads } from './uploads'

vi.mock('@/core/http/fetchWithProgress', () => ({
  fetchWithProgress: (url: string, init: RequestInit) => fetch(url, init),
}))
vi.mock('@/platform/files/fileTransfer', () => ({
  nameOf: (path: string) => path,
  readForTransfer: (path: string) => Promise.resolve(new File(['bytes'], path)),
}))
// The member's answer is fixed to "retry", so a round doesn't wait for a dialog.
vi.mock('./askAboutUnfinished', () => ({ askAboutUnfinished: () => Promise.resolve('retry') }))

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Gives numbers from 0 up to but not including 1, the same row for the same seed. The products
 * stay below 2 ** 53, so no digits are lost to rounding.
 */
function createRandom(seed: number): () => number {
  let state = seed * 7919
  return () => (state = (state * 1_664_525 + 1_013_904_223) % 2 ** 32) / 2 ** 32
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const drop = () => Promise.reject(new TypeError('Failed to fetch'))

/** A server that loses requests, answers and tickets until `mend` is called. */
function setUpServer(random: () => number) {
  const tickets = new Map<string, { added: AttachmentRecord[]; removed: number[] }>()
  let isBad = true
  let lastID = 100

  function answerTo({ path, body }: SeenRequest): object {
    if (path.endsWith('getTicket')) {
      const name = `T${++lastID}`
      tickets.set(name, { added: [], removed: [] })
      return { ticket: name }
    }
    const fields = (body instanceof FormData ? Object.fromEntries(body) : body) as Record<string, unknown>
    // A lost ticket takes its added and removed files with it, and further requests that name it
    // get a 403.
    if (isBad && random() < 0.04) tickets.delete(String(fields.ticket))
    const ticket = tickets.get(String(fields.ticket))
    if (!ticket) return Response.json({ error: 'invalidTicket' }, { status: 403 })
    if (path.endsWith('remove')) {
      const ID = Number(fields.attachementID)
      ticket.removed.push(ID)
      ticket.added = ticket.added.filter((record) => record.ID !== ID)
      return { success: true }
    }
    const title = fields.file instanceof File ? fields.file.name : String(fields.role)
    const record = { ID: ++lastID, title, role: 'image', file_name: `f/${lastID}` }
    ticket.added.push(record)
    return { success: true, files: [record] }
  }

  fakeServer(async (request) => {
    // Below 0.1 the request is lost before the server acts. From 0.1 up to 0.25 the server acts
    // but its answer is lost, so 0.18 stores a file while the form sees a failure. The draw is
    // made on arrival, so mending doesn't rescue a request already under way.
    const fate = isBad ? random() : 1
    await pause(random() * 3)
    if (fate < 0.1) return drop()
    const answer = answerTo(request)
    await pause(random() * 3)
    return fate < 0.25 ? drop() : answer
  })
  return { tickets, mend: () => (isBad = false) }
}

/** What the item would have after a save, what the form shows, and what the member has been told that it has. */
async function play(seed: number) {
  const random = createRandom(seed)
  const { tickets, mend } = setUpServer(random)
  const own = [1, 2, 3].map((ID) => ({ ID, title: `own ${ID}`, role: 'image' }))
  const wanted = new Set(own.map(({ title }) => title))
  let api = uploads.getApi('tasks/attachement')
  api.setUploaded(own)
  let count = 0

  function attach(): void {
    const name = `photo ${++count}`
    // Wanted at once, since an upload that fails is still to be retried.
    wanted.add(name)
    api.attach(name)
  }

  function cancel(): void {
    const transfer = api.unfinished().at(-1)
    if (!transfer) return
    wanted.delete(transfer.title)
    api.cancelUpload(transfer)
  }

  async function remove(): Promise<void> {
    const record = api.uploaded[Math.floor(random() * api.uploaded.length)]
    if (!record) return
    await api.remove(record)
    // Reached only when the removal has resolved; after a rejection the file is still expected.
    wanted.delete(record.title)
  }

  async function refer(): Promise<void> {
    const { title } = await api.addReference({ ID: 1 }, `reference ${++count}`)
    wanted.add(title)
  }

  function restart(): void {
    // The trip through JSON leaves only what plain data can carry, as after a real restart.
    const kept = JSON.stringify(api.toKeep())
    api = uploads.getApi('tasks/attachement')
    api.restore(JSON.parse(kept) as object)
  }

  const item = new Map<unknown, AttachmentRecord>(own.map((record) => [record.ID, record]))
  function store(): void {
    const { added = [], removed = [] } = tickets.get(api.ticket ?? '') ?? {}
    // Items are keyed by ID, so storing the same ticket a second time doubles nothing.
    for (const record of added) item.set(record.ID, record)
    for (const ID of removed) item.delete(ID)
  }

  function saveWithoutAnswer(): void {
    if (!api.isComplete()) return
    store()
    // The item has the files by now, but the form has had no answer to the save.
    api.noteLostSave()
  }

  const retry = () => api.failed.slice(-1).forEach(api.retry)
  // What is kept for after the app's end has no references, and knows of no save.
  const further = seed % 2 ? [refer, saveWithoutAnswer] : [restart]
  // `attach` is listed twice to be drawn twice as often. Most steps don't wait for the transfer
  // they start, so transfers overlap.
  const steps = [attach, attach, cancel, retry, remove, () => pause(15), ...further]
  for (let step = 0; step < 15; step++) {
    // A rejected step is part of the game; what counts is the state at the end.
    await Promise.resolve(steps[Math.floor(random() * steps.length)]?.()).catch(() => undefined)
  }
  await pause(50)
  mend()
  while (!api.isComplete()) {
    await api.notReadyAlert()
    await pause(50)
  }

  store()
  // Titles are not made unique, so a file stored under two IDs shows up twice and fails the
  // comparison with `wanted`.
  const titles = (list: readonly AttachmentRecord[]) => list.map(({ title }) => title).sort()
  return {
    saved: titles([...item.values()]),
    shown: titles(api.uploaded),
    wanted: [...wanted].sort(),
  }
}

it('whatever the line does, the item gets each file once that is shown, and no other', async () => {
  vi.useFakeTimers()
  vi.spyOn(dialogs, 'alert').mockResolvedValue()
  vi.spyOn(console, 'error').mockReturnValue()
  for (let seed = 1; seed <= 60; seed++) {
    const state = { isOver: false }
    const round = play(seed).finally(() => (state.isOver = true))
    // The round waits on faked timeouts, so it would hang unless time is advanced until it
    // settles.
    while (!state.isOver) await vi.advanceTimersByTimeAsync(100)
    const { saved, shown, wanted } = await round
    // The seed is in both objects so that a failure names the round to replay.
    expect({ seed, saved, shown }).toEqual({ seed, saved: wanted, shown: wanted })
  }
})
