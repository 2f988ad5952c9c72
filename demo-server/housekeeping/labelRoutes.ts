/*
 * Lists, saves, switches and deletes the labels of a zub, kept apart by variant. Changes require
 * the right to manage or administrate in the zub and variant concerned. Saving turns the loose
 * request into a complete label, resolving checklist IDs and nested conditions on the way, and
 * either adds it or writes it over the stored one. Works refer to labels by ID, so deleting also
 * cleans up their entries.
 */
import type { LabelCondition, LabelRole } from '@/common/housekeeping/setup/labelRecord'
import type { Api } from '../api'
import { checklistOf } from '../checklists/store'
import type { Fields } from '../fields'
import { hasRight, memberOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import type { DemoLabel } from './model'
import { housekeepingOf, variantIn } from './state'

const ROLES: LabelRole[] = [
  'refresh',
  'linenChange',
  'earlyCheckin',
  'lateCheckout',
  'critical',
  'rush',
  'interval',
  'greenOption',
]

/**
 * Keeps the keys and reads each value as fields of its own. Used twice in a row, it turns { 11: {
 * stay: {...} } } into conditions by routine ID and then by kind of stay.
 */
const mapFields = <T>(fields: Fields, read: (entry: Fields) => T): Record<string, T> =>
  Object.fromEntries(Object.keys(fields.raw).map((key) => [key, read(fields.record(key))]))

export function labelRoutes(api: Api): void {
  const { demo } = api
  const state = () => housekeepingOf(demo)
  // Counted up before use, so the first new label gets 9001.
  let lastID = 9000

  function ensureManages(userID: number, { zubID, variant }: Pick<DemoLabel, 'zubID' | 'variant'>): void {
    const member = memberOf(demo, userID)
    if (!['manage', 'administrate'].some((action) => hasRight(member, zubID, variant, action)))
      refuse('no permission')
  }

  function managedLabel(body: Fields, userID: number): DemoLabel {
    // The zub has to match as well, so a label's ID sent with another zub counts as not found. The
    // rights are then checked against the stored label, not the request.
    const isMeant = ({ ID, zubID }: DemoLabel) => ID === body.number('ID') && zubID === body.number('zubID')
    const label = state().labels.find(isMeant) ?? refuse('label not found')
    ensureManages(userID, label)
    return label
  }

  function readChecklist(fields: Fields) {
    // The ID is taken from the checklist that was found, so an unknown one is not stored on the
    // label.
    const checklist = checklistOf(demo, fields.number('checklistID', 0))
    return { checklist, checklistID: checklist?.ID }
  }

  // Credits that are not given become null, which stays distinct from an explicit 0.
  const readCondition = (fields: Fields): LabelCondition => ({
    settingCondition: fields.text('settingCondition'),
    credits: fields.has('credits') ? fields.number('credits') : null,
    ...readChecklist(fields),
  })

  /** Saved as setting groups, read back as their super groups. */
  function readRoomTypes(body: Fields): number[] {
    if (body.raw.activeSettingGroups === 'all') return []
    // Groups 1201 and 1202 both become 12, and the set keeps it only once.
    return [...new Set(body.numbers('activeSettingGroups').map((ID) => Math.floor(ID / 100)))]
  }

  api.post('housekeeping/labels.json', ({ body }) => ({
    success: true,
    labels: state().labels.filter(
      ({ zubID, variant }) =>
        zubID === body.number('zubID') && variant === variantIn(body, 'basicSettingsType'),
    ),
  }))

  api.post('housekeeping/labels/save', ({ body, userID }) => {
    const scope = { zubID: body.number('zubID'), variant: variantIn(body, 'basicSettingsType') }
    ensureManages(userID, scope)
    if (!/^#[\da-f]{6}$/i.test(body.text('color'))) badRequest('color must be "#" and six hex digits')
    // An existing label is checked a second time with its own variant, which may differ from the
    // one in the request.
    const former = body.has('ID') ? managedLabel(body, userID) : undefined
    const role = body.has('role') ? body.oneOf('role', ROLES) : null

    // The label is built anew, so a field left out takes its default instead of its former value:
    // without a priority it becomes null. In the options, isGreenOption comes after the spread so
    // that the role decides it, whatever was sent.
    const label: DemoLabel = {
      ...scope,
      ID: former?.ID ?? ++lastID,
      name: body.text('name'),
      color: body.text('color'),
      role,
      priority: body.text('priority', '') || null,
      defaultCredits: body.number('defaultCredits'),
      activationStatus: 'activated',
      createrType: body.text('createrType', 'user'),
      createrID: body.number('createrID', userID),
      notifyOnManualAssignment: body.flag('notifyOnManualAssignment'),
      options: { ...body.record('options').raw, isGreenOption: role === 'greenOption' },
      activeSettingGroups: readRoomTypes(body),
      activeRoutines: mapFields(body.record('activeRoutines'), (routine) =>
        mapFields(routine, readCondition),
      ),
      ...readChecklist(body),
    }
    // Writing into the stored object keeps its place in the list and any references to it.
    if (former) Object.assign(former, label)
    else state().labels.push(label)
    return { success: true, label }
  })

  api.post('housekeeping/labels/setActivationStatus', ({ body, userID }) => {
    managedLabel(body, userID).activationStatus = body.oneOf('status', ['activated', 'deactivated'])
    return { success: true }
  })

  api.post('housekeeping/labels/delete', ({ body, userID }) => {
    const label = managedLabel(body, userID)
    const { labels, works } = state()
    labels.splice(labels.indexOf(label), 1)
    // Without this, entries would keep the ID of a label that no longer exists.
    for (const entry of works.flatMap(({ entries }) => entries))
      entry.labelIDs = entry.labelIDs.filter((ID) => ID !== label.ID)
    return { success: true }
  })
}
