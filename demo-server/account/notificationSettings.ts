/*
 * Reads and changes how a member is told of things. The handlers fetch the member's preferences
 * through preferencesOf and change that object in place, so the next read gives the new values.
 * Address and iconCounter are the exceptions: they live on the member's record, and the answers
 * merge them in.
 */
import type { WireEmailSettings } from '@/home/settings/email/emailSettingsApi'
import type { WirePushSettings } from '@/home/settings/push/pushSettingsApi'
import type { Api } from '../api'
import { memberOf } from '../hotel/hotel'
import { badRequest } from '../refusals'
import { preferencesOf } from './preferences'

/**
 * Translates the form's keys into the keys of the mail preferences, so both sides must change
 * together.
 */
const areaNames = { task2: 'Tasks', repairs: 'Repairs', guest: 'Guest request' } as const

export function notificationSettingsRoutes(api: Api): void {
  const { demo } = api

  api.post('pushService/getPushSettings', ({ userID }): WirePushSettings => ({
    ...preferencesOf(demo, userID).push,
    iconCounter: memberOf(demo, userID).record.iconCounter,
  }))

  api.post('pushService/updatePushSettings', ({ body, userID }) => {
    const { push } = preferencesOf(demo, userID)
    const type = body.text('type')
    const value: unknown = JSON.parse(body.text('value'))
    const entry = Object.values(push.types)
      .flatMap(({ types }) => Object.values(types))
      .find((known) => known.type === type)

    // A notification type is looked up first, across all groups; then comes iconCounter, and last
    // the keys of push itself, such as sound or timer, which take the value as sent. For the first
    // two, anything but a JSON true means off.
    if (entry) entry.active = value === true
    else if (type === 'iconCounter') memberOf(demo, userID).record.iconCounter = value === true
    else if (type in push) Object.assign(push, { [type]: value })
    else badRequest(`unknown push setting ${type}`)
    return { success: true }
  })

  api.post('pushService/getEmailSettings', ({ userID }): WireEmailSettings => ({
    eMail: memberOf(demo, userID).record.email,
    eMailSettings: preferencesOf(demo, userID).mail,
  }))

  api.post('user/changeEmail', ({ body, userID }) => {
    if (body.number('userID') !== userID) badRequest('members change only their own address here')
    memberOf(demo, userID).record.email = body.text('email')
    return { success: true }
  })

  api.post('user/setSingleEmailSetting', ({ body, userID }) => {
    const [, area] =
      Object.entries(areaNames).find(([key]) => key === body.text('key1')) ?? badRequest('unknown area')
    Object.assign(preferencesOf(demo, userID).mail[area], { [body.text('key2')]: body.flag('active') })
    return { success: true }
  })

  api.post('user/setOtherEmailSettings', ({ body, userID }) => {
    // The form asks for plain mail, so its flag is stored inverted: sendNoHTML true gives
    // htmlFormat false. A summary sent without a time gets 0.
    Object.assign(preferencesOf(demo, userID).mail, {
      newsletter: body.flag('subscribeNewsletter'),
      htmlFormat: !body.flag('sendNoHTML'),
      dailySummary: { active: body.flag('sendDailySummary'), time: body.number('dailySummaryTime', 0) },
    })
    return { success: true }
  })
}
