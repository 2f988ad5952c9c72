/*
 * Lets members list, save and delete their own settings, while the records of all members lie in
 * one store. Look-ups by ID go through ownRecord, so another member's setting is answered as not
 * found. Saving leaves at most one default per member and module.
 */
import type { Api } from '../api'
import { refuse } from '../refusals'
import { settingsOf, type DemoSetting } from './seed'

export function settingsRoutes(api: Api): void {
  const store = () => settingsOf(api.demo)
  const recordsOf = (userID: number) => store().records.filter((record) => record.userID === userID)
  const ownRecord = (userID: number, ID: number) =>
    recordsOf(userID).find((record) => record.ID === ID) ?? refuse('setting not found')

  api.get('user/getUserSettings', ({ userID }) => {
    const settings: Record<string, DemoSetting[]> = {}
    for (const record of recordsOf(userID)) (settings[record.module] ??= []).push(record)
    return { success: true, settings }
  })

  api.post('user/saveUserSettings', ({ body, userID }) => {
    const module = body.text('module')
    const isDefault = body.flag('default')
    const presentDefault = recordsOf(userID).find((record) => record.module === module && record.default)
    // These two values overwrite the present default's record. With another value that counts as
    // set, a new record is added and the old one only loses its mark.
    const takesItsPlace = body.raw.default === 2 || body.raw.default === true
    const replaced = body.has('settingID')
      ? ownRecord(userID, body.number('settingID'))
      : takesItsPlace
        ? presentDefault
        : undefined

    const setting: DemoSetting = {
      ID: replaced?.ID ?? ++store().lastID,
      userID,
      zubID: body.number('zubID', 0) || null,
      module,
      title: body.text('title'),
      settings: body.raw.settings,
      default: isDefault ? 1 : 0,
    }
    // This has to come before the assignment: both may be the same record, which would otherwise
    // lose the mark it has just been given.
    if (isDefault && presentDefault) presentDefault.default = 0
    if (replaced) Object.assign(replaced, setting)
    else store().records.push(setting)
    return { success: true, setting }
  })

  api.post('user/deleteUserSettings', ({ body, userID }) => {
    const deleted = ownRecord(userID, body.number('settingID'))
    store().records = store().records.filter((record) => record !== deleted)
    return { success: true }
  })
}
