import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { useRetries } from '@/lib/useRetries'
import type { unsentList } from './unsentList'

export interface UnsentEntry {
  ID: string
  /** The member who was logged in. Nothing is sent in the name of the next one. */
  userID: number
  /** The server has said no, so it is not sent again by itself. */
  isRefused?: boolean
}

interface QueueRules<Entry, Reply> {
  /** The entries of one line go out in the order in which they were given. */
  lineOf: (entry: Entry) => string
  /** Whether it may go out beside an older one of its line. */
  mayPass?: (entry: Entry, older: Entry) => boolean
  /** Takes the entry from the list once the server has it. What is left there after a failure is sent again. */
  send: (entry: Entry) => Promise<Reply>
  /** The fields that change in an entry which could not be sent. */
  held: (entry: Entry) => Partial<Entry>
}

/**
 * Gets what is in the list to the server, once and in order. It outlives the screens and, through the store, the app: what
 * could not be sent goes out when the network is back.
 */
export function unsentQueue<Entry extends UnsentEntry, Reply>(
  list: ReturnType<typeof unsentList<Entry>>,
  { lineOf, mayPass, send, held }: QueueRules<Entry, Reply>,
) {
  /** Those that are being sent or wait for their turn, by ID. */
  const attempts = new Map<string, Promise<Reply>>()
  const retries = lazy(() => useRetries(sendEverything))

  const isWaiting = ({ userID, isRefused }: Entry) => !isRefused && userID === userCore.get().ID
  const waiting = () => list.entries.filter(isWaiting)
  const inLine = (line: string) => waiting().filter((entry) => lineOf(entry) === line)
  const find = (ID: string) => waiting().find((entry) => entry.ID === ID)

  function take(ID: string): Entry {
    const entry = find(ID)
    if (!entry) throw new Error('The entry was given up, or belongs to another login')
    return entry
  }

  function aheadOf(entry: Entry): Entry[] {
    const line = inLine(lineOf(entry))
    return line.slice(0, line.indexOf(entry)).filter((older) => !mayPass?.(entry, older))
  }

  async function sendInTurn(ID: string): Promise<Reply> {
    await start()
    try {
      await Promise.all(aheadOf(take(ID)).map(settled))
      return await send(take(ID))
    } catch (failure) {
      const entry = find(ID)
      if (entry) {
        list.change(ID, held(entry))
        retries().hasFailed()
      }
      throw failure
    }
  }

  /** Sends an entry after those ahead of it. A call made meanwhile joins it. */
  function deliver(ID: string): Promise<Reply> {
    const running = attempts.get(ID)
    if (running) return running
    const attempt = sendInTurn(ID).finally(() => {
      attempts.delete(ID)
      if (waiting().length === 0) retries().isOver()
    })
    // Not everybody who gives something waits for what becomes of it.
    attempt.catch(() => undefined)
    attempts.set(ID, attempt)
    return attempt
  }

  /** Resolves when the entry is out of the way: sent, or refused. */
  const settled = ({ ID }: Entry): Promise<unknown> =>
    deliver(ID).catch((failure: unknown) => {
      if (find(ID)) throw failure
    })

  async function sendLine(line: string): Promise<void> {
    await start()
    await Promise.all(inLine(line).map(({ ID }) => deliver(ID)))
  }

  function sendEverything(): void {
    for (const { ID } of waiting()) void deliver(ID)
  }

  async function takeUp(): Promise<void> {
    await list.restore(takeUp)
    sendEverything()
  }

  const start = lazy(() => {
    rootBus.on('online', (online) => {
      if (online) sendEverything()
    })
    rootBus.on('readAnew', sendEverything)
    return takeUp()
  })

  return {
    /** Takes up what an earlier run of the app has left. */
    start,
    /** What is sent by itself, oldest first: on its way, waiting for its turn, or for the network. Reactive. */
    inLine,
    deliver,
    /** Sends all that waits in a line. Rejects when some of it is refused or has to stay. */
    sendLine,
    sendEverything,
  }
}
