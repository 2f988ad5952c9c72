import { cacheWithParams, type KeyParams } from './cacheWithParams'

/** The outcome of a shared request. The list operations exist for resources that are lists. */
class ResourceResult<Value> {
  constructor(
    public result: Promise<Value>,
    private readonly fetchAgain: () => Promise<Value>,
  ) {}

  /** Asks the server again; the new answer also serves later calls of `get`. */
  refresh(): this {
    this.result = this.fetchAgain()
    return this
  }

  filter<Entry>(this: ResourceResult<Entry[]>, keep: (entry: Entry) => boolean): ResourceResult<Entry[]> {
    return this.derive((list) => list.filter(keep))
  }

  /** Of two entries with the same value the later one wins. */
  mapBy<Entry>(this: ResourceResult<Entry[]>, field: keyof Entry): ResourceResult<Record<string, Entry>> {
    return this.derive((list) => Object.fromEntries(list.map((entry) => [String(entry[field]), entry])))
  }

  async forEach<Entry>(this: ResourceResult<Entry[]>, visit: (entry: Entry) => void): Promise<void> {
    for (const entry of await this.result) visit(entry)
  }

  private derive<Derived>(convert: (value: Value) => Derived): ResourceResult<Derived> {
    return new ResourceResult(this.result.then(convert), () => this.fetchAgain().then(convert))
  }
}

/** Shares one request among all callers that give the same values for the key fields. */
export function resourceHandlerFactory<Field extends string, Params extends KeyParams<Field>, Value>(
  fetch: (params: Params) => Promise<Value>,
  keyFields: readonly Field[],
  { noCache = false } = {},
) {
  const cache = noCache ? undefined : cacheWithParams<Promise<Value>, Field>(keyFields)

  function request(params: Params): Promise<Value> {
    const promise = fetch(params)
    cache?.putInCache(promise, params)
    promise.catch(() => {
      // A refresh may have replaced the entry in the meantime.
      if (cache?.getFromCache(params) === promise) cache.putInCache(null, params)
    })
    return promise
  }

  return {
    get: (params: Params) =>
      new ResourceResult(cache?.getFromCache(params) ?? request(params), () => request(params)),
  }
}
