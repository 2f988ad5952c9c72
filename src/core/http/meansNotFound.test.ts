/*
 * Checks two judgements on the same failure: why a record is absent, and whether sending again is
 * pointless. Known reasons count whether `errors` is a text, a list or a record, and they outrank
 * the status, so a 403 with NO_EVENT_FOUND means gone.
 */
import { expect, test } from 'vitest'
import { RefusedError } from './answers'
import { absenceOf } from './meansNotFound'
import { isFinalRefusal } from './refusals'
import { HttpFailure } from './request'

const failed = (status: number, data: unknown) =>
  new HttpFailure({ method: 'POST', url: 'calendar2/detail' }, { status, data, headers: new Headers() })

test.each([
  [failed(400, { success: false, errors: 'NO_EVENT_FOUND' }), 'gone', true],
  [failed(500, { errors: ['NO_EVENT_FOUND'] }), 'gone', true],
  [failed(500, { errors: { 1: 'NO_EVENT_FOUND' } }), 'gone', true],
  [failed(401, { error: 'no access' }), 'forbidden', true],
  [failed(403, { errors: 'NO_EVENT_FOUND' }), 'gone', true],
  [failed(403, null), 'forbidden', true],
  [failed(404, '<h1>Not Found</h1>'), 'gone', true],
  [new RefusedError({ success: '0', errors: 'no access' }), 'forbidden', true],
  [new RefusedError({ success: false }), 'gone', true],
  [failed(401, { error: 'no user' }), undefined, false],
  [failed(500, { errors: 'SOMETHING_NEW' }), undefined, false],
])(
  '%# tells whether a record is gone, not for this member, or only out of reach',
  (failure, absence, isFinal) => {
    // A 401 is final only with a known reason: "no access" is one, while "no user" leaves the
    // passing status to decide.
    expect([absenceOf(failure), isFinalRefusal(failure)]).toEqual([absence, isFinal])
  },
)
