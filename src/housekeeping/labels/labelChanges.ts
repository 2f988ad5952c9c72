import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { settingGroups } from '../resources/settingGroups'
import { postDeactivation, postDeletion, postLabel, type LabelPayload, type LabelScope } from './labelsApi'

// The change is stored by the time the caches are renewed, so their failure is not its failure.
const renewRoomTypes = (zubID: number) =>
  settingGroups
    .getForZub(zubID)
    .then((handle) => handle.refresh())
    .catch(() => undefined)

function renewAll(scope: LabelScope): Promise<void> {
  qvFinishSetup.renew(scope)
  return renewRoomTypes(scope.zubID)
}

const ask = (headline: string, text: string, confirm: string) =>
  askToConfirm({ headline, text, confirm, cancel: t('Cancel', 'housekeeping'), danger: true })

export async function saveLabel(payload: LabelPayload): Promise<LabelRecord | undefined> {
  const label = await postLabel(payload)
  await renewAll(payload)
  return label
}

/** Asks first, and answers whether it was done. */
export async function deactivateLabel(ID: number, scope: LabelScope): Promise<boolean> {
  const isConfirmed = await ask(
    t('Deactivate this label', 'housekeeping'),
    t('Really deactivate this label?', 'housekeeping'),
    t('Deactivate', 'housekeeping'),
  )
  if (!isConfirmed) return false
  await postDeactivation(ID, scope.zubID)
  await renewAll(scope)
  return true
}

/** Asks first, and answers whether it was done. */
export async function deleteLabel(ID: number, zubID: number): Promise<boolean> {
  const isConfirmed = await ask(
    t('Delete this label', 'housekeeping'),
    t('Really delete this label?', 'housekeeping'),
    t('Delete', 'housekeeping'),
  )
  if (!isConfirmed) return false
  await postDeletion(ID, zubID)
  await renewRoomTypes(zubID)
  return true
}
