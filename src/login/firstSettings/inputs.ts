import type { NewPin } from '@/common/password/newPin'
import { getTimeText } from '@/core/dates/dateTexts'
import { toStamp } from '@/lib/dates/stamps'
import { toFlag } from '@/lib/wire'
import type { ImportantSettings } from '../followUpApi'
import { flaggedZubIDs } from './steps'

/** What the member enters on the way. The maps are by zub ID. */
export interface Inputs {
  acceptedAbb: Record<string, boolean>
  toShowImages: Record<string, boolean>
  gender: string
  /** Empty until the member makes a choice, since the server does not say what they have chosen before. */
  chosenGender: string
  pin: NewPin
  email: string
  repeat: string
  subscribedNewsletter: boolean
  hadNotificationSummary: boolean
  /** Today at the summary's time of day, in Unix seconds. */
  notificationSummarize: number | null
  password: { old: string; newPwd: string; confirm: string }
}

function todayAt(time?: string | null): number | null {
  const match = /^(\d+):(\d+)/.exec(time ?? '')
  if (!match) return null
  const date = new Date()
  date.setHours(Number(match[1]), Number(match[2]), 0, 0)
  return toStamp(date)
}

/** For every zub with a privacy entry: true when `isAgreed` and its agreement applies. */
export function perPrivacyZub(
  { acceptPA = {} }: ImportantSettings,
  isAgreed: boolean,
): Record<string, boolean> {
  const applying = flaggedZubIDs(acceptPA).map(String)
  return Object.fromEntries(Object.keys(acceptPA).map((ID) => [ID, isAgreed && applying.includes(ID)]))
}

export function initialInputs(settings: ImportantSettings): Inputs {
  const { gender = '', email } = settings
  return {
    acceptedAbb: {},
    toShowImages: perPrivacyZub(settings, false),
    gender,
    chosenGender: '',
    pin: { new1: '', new2: '' },
    email: email ?? '',
    repeat: email ?? '',
    subscribedNewsletter: toFlag(settings.subscribedNewsletter),
    hadNotificationSummary: toFlag(settings.hadNotificationSummary),
    notificationSummarize: todayAt(settings.notificationSummarize),
    password: { old: '', newPwd: '', confirm: '' },
  }
}

export function toPayload(settings: ImportantSettings, inputs: Inputs, ticket?: string | null) {
  return {
    subscribeNewsletter: inputs.subscribedNewsletter,
    sendEMailNotification: inputs.hadNotificationSummary,
    notificationTime: getTimeText(inputs.notificationSummarize),
    oldPwd: inputs.password.old,
    pwd1: inputs.password.newPwd,
    pwd2: inputs.password.confirm,
    agb: inputs.acceptedAbb,
    // The steps are passed in order, so the privacy step lies behind the member.
    acceptpa: perPrivacyZub(settings, true),
    gender: inputs.gender,
    chosenGender: inputs.chosenGender || undefined,
    showUserImage: inputs.toShowImages,
    ticket,
    email1: inputs.email,
    email2: inputs.repeat,
  }
}
