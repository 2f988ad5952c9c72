/*
 * Reads and changes labels over HTTP. Requests are posts, and each answer passes a check before
 * anything in it is used; labels in it become records through `toLabel`. Nothing is kept here, so
 * a list read earlier shows a change only after `getLabels` has run again.
 */
import {
  toLabel,
  type LabelCondition,
  type LabelRecord,
  type WireLabel,
} from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureSuccess } from '@/core/http/answers'
import { readEach } from '@/lib/wire'

/** Whose labels are meant. */
export interface LabelScope {
  zubID: number
  basicSettingsType: BasicSettingsType
}

/**
 * Takes the scope along, so one object says both what the label is and whose it is. `ID` returns
 * as optional, and `activeRoutines` as conditions nested two keys deep.
 */
export interface LabelPayload
  extends LabelScope, Omit<LabelRecord, 'ID' | 'activationStatus' | 'checklist' | 'activeRoutines'> {
  ID?: number
  activeRoutines: Record<string, Record<string, LabelCondition>>
}

export async function getLabels({ zubID, basicSettingsType }: LabelScope): Promise<LabelRecord[]> {
  const answer = await ajax<{ labels?: WireLabel[] }>('housekeeping/labels.json').post({
    zubID,
    basicSettingsType,
  })
  return readEach(ensureHolds(answer, 'labels').labels, toLabel)
}

/**
 * Gives undefined when the answer passes the check but holds no label, so callers can't count on a
 * record.
 */
export async function postLabel(payload: LabelPayload): Promise<LabelRecord | undefined> {
  const { label } = ensureSuccess(await ajax<{ label?: WireLabel }>('housekeeping/labels/save').post(payload))
  return label && toLabel(label)
}

export async function postDeactivation(ID: number, zubID: number): Promise<void> {
  ensureSuccess(
    await ajax('housekeeping/labels/setActivationStatus').post({ ID, status: 'deactivated', zubID }),
  )
}

export async function postDeletion(ID: number, zubID: number): Promise<void> {
  ensureSuccess(await ajax('housekeeping/labels/delete').post({ ID, zubID }))
}
