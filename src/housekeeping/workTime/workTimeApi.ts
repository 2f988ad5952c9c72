/*
 * Reads work times from the server and sends the start or end of a shift or break. Both calls pass
 * the answer through `ensureSuccess` before they use it. Numbers and flags are converted here, so
 * the button rules and the timeline can calculate with plain values.
 */
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { readEach, toFlag, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'

export interface WorkTimeRecord {
  type: 'work' | 'pause'
  startTime: number
  /** 0 while the entry is open. */
  endTime: number
  userID: number
}

export interface WireWorkTime {
  type: WorkTimeRecord['type']
  startTime: WireNumber
  endTime?: WireNumber | null
  userID?: WireNumber
}

export interface WorkTimeChange {
  type: WorkTimeRecord['type']
  state: 'start' | 'end'
}

/**
 * On the wire `endTime` may be missing or null. As a number it can be tested by plain negation, as
 * `isOpenWorkTime` does.
 */
export function toWorkTime({ type, startTime, endTime, userID }: WireWorkTime): WorkTimeRecord {
  return { type, startTime: toNumber(startTime), endTime: toNumber(endTime), userID: toNumber(userID) }
}

export async function getWorkTimes(): Promise<WorkTimeRecord[]> {
  const answer = await ajax<{ result?: WireWorkTime[] }>('workTime/workTime.json').post()
  return readEach(ensureSuccess(answer).result, toWorkTime)
}

export async function setWorkTime({ type, state }: WorkTimeChange): Promise<{ reloadWork: boolean }> {
  const answer = await ajax<{ reloadWork?: WireFlag }>('workTime/workTimeSet').post({ type, state })
  return { reloadWork: toFlag(ensureSuccess(answer).reloadWork) }
}
