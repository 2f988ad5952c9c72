/*
 * Saves, deactivates and deletes labels and renews the cached data that depends on them. saveLabel
 * is a plain call, while the other two are item actions that ask the member to confirm before they
 * send. Saving waits for the renewal of the room types; the item actions start it and report back
 * at once.
 */
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { useItemAction } from '@/common/item/useItemAction'
import { ifMissing } from '@/common/sending/ifGone'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { settingGroups } from '../resources/settingGroups'
import {
  getLabels,
  postDeactivation,
  postDeletion,
  postLabel,
  type LabelPayload,
  type LabelScope,
} from './labelsApi'

// The change is stored by the time the caches are renewed, so their failure is not its failure.
const renewRoomTypes = (zubID: number) =>
  settingGroups
    .getForZub(zubID)
    .then((handle) => handle.refresh())
    .catch(() => undefined)

/**
 * The promise covers the room types alone; the setup state is renewed without being waited for. As
 * renewRoomTypes catches its errors, a failed refresh does not reject here.
 */
function renewAll(scope: LabelScope): Promise<void> {
  qvFinishSetup.renew(scope)
  return renewRoomTypes(scope.zubID)
}

const ask = (headline: string, text: string, confirm: string) =>
  askToConfirm({ headline, text, confirm, cancel: t('Cancel', 'housekeeping'), danger: true })

export async function saveLabel(payload: LabelPayload): Promise<LabelRecord | undefined> {
  const label = await postLabel(payload)
  // Waiting here means that the caller goes on after the refresh of the room types has ended, well
  // or not.
  await renewAll(payload)
  return label
}

type Known = Pick<LabelRecord, 'ID' | 'name'>

export const useLabelDeactivation = (scope: LabelScope, onDone: () => void) =>
  useItemAction({
    ask: (_: Known) =>
      ask(
        t('Deactivate this label', 'housekeeping'),
        t('Really deactivate this label?', 'housekeeping'),
        t('Deactivate', 'housekeeping'),
      ),
    send: ({ ID }) => postDeactivation(ID, scope.zubID),
    isRepeatable: true,
    after() {
      // Not awaited, so onDone can close the editor without waiting for the refresh.
      void renewAll(scope)
      onDone()
    },
  })

export const useLabelDeletion = (scope: LabelScope, onDone: () => void) =>
  useItemAction({
    ask: (_: Known) =>
      ask(
        t('Delete this label', 'housekeeping'),
        t('Really delete this label?', 'housekeeping'),
        t('Delete', 'housekeeping'),
      ),
    send: ({ ID }): Promise<unknown> => postDeletion(ID, scope.zubID),
    // Looks for the ID in a newly requested list, where a label that is gone shows that the
    // deletion went through.
    findOut: ({ ID }) => ifMissing(getLabels(scope), ID),
    after() {
      void renewRoomTypes(scope.zubID)
      onDone()
    },
  })
