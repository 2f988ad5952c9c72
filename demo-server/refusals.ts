/** Thrown by a handler to end the request with this answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: object,
  ) {
    super(JSON.stringify(body))
  }
}

/** The request is one that the client should never have sent. It fails the browser test that caused it. */
export function badRequest(error: string): never {
  throw new Refusal(400, { success: false, error })
}

/** The ordinary refusal: status 200 with `success: false`. Also as `find(...) ?? refuse('not found')`. */
export function refuse(error: string, more: object = {}): never {
  throw new Refusal(200, { success: false, error, ...more })
}
