const WINDOW_MS = 20
const BATCH_SIZE = 100
const MAX_IN_FLIGHT = 5

interface Waiter<Value> {
  id: number
  resolve(value: Value): void
  reject(reason: unknown): void
}

/**
 * Turns single look-ups into few requests: IDs asked for within a short window go out together, and an ID that
 * is already on its way is not asked for again. An ID that the answer lacks resolves with nothing.
 */
export function createBatchLoader<Value>(fetchBatch: (ids: number[]) => Promise<Map<number, Value>>) {
  const pending = new Map<number, Promise<Value | undefined>>()
  const queue: Waiter<Value | undefined>[] = []
  let inFlight = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function send(batch: typeof queue): Promise<void> {
    inFlight++
    try {
      const values = await fetchBatch(batch.map(({ id }) => id))
      for (const waiter of batch) waiter.resolve(values.get(waiter.id))
    } catch (error) {
      for (const waiter of batch) waiter.reject(error)
    }
    for (const { id } of batch) pending.delete(id)
    inFlight--
    sendBatches()
  }

  function sendBatches(): void {
    while (queue.length > 0 && inFlight < MAX_IN_FLIGHT) void send(queue.splice(0, BATCH_SIZE))
  }

  return function load(id: number): Promise<Value | undefined> {
    const promise = pending.get(id) ?? new Promise((resolve, reject) => queue.push({ id, resolve, reject }))
    pending.set(id, promise)
    timer ??= setTimeout(() => {
      timer = undefined
      sendBatches()
    }, WINDOW_MS)
    return promise
  }
}
