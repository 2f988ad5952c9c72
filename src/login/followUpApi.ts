import type { WireRules } from '@/common/password/passwordPolicy'
import type { PictureFacts } from '@/common/profile/profilePicture'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { sendForToken } from '@/core/session/newToken'
import type { WireZub, Wording } from '@/core/zubs/records'
import { withoutNulls, type WireFlag, type WireNumber } from '@/lib/wire'

export type FollowUpZub = Pick<WireZub, 'ID' | 'name' | 'logo' | 'type' | 'userProfileRestrictions'>

/** What the server wants of a member before they may work. The maps are by zub ID. */
export interface ImportantSettings extends PictureFacts {
  userID: WireNumber
  language?: string
  wordMapping?: Wording
  newUser?: WireFlag
  zubList?: Record<number, FollowUpZub>
  homeZubId?: WireNumber
  /** Whose general terms must be accepted. */
  acceptAbb?: Record<string, WireFlag>
  /** Whose privacy agreement applies. */
  acceptPA?: Record<string, WireFlag>
  email?: string | null
  subscribedNewsletter?: WireFlag
  hadNotificationSummary?: WireFlag
  /** The summary's time of day, such as "8:30". */
  notificationSummarize?: string | null
  gender?: string
  needNewPWD?: WireFlag
  requireNewPin?: WireFlag
  passwordPolicy?: WireRules

  allowSkip?: WireFlag
  /** The last day on which the privacy terms may be skipped. */
  skipEnd?: WireNumber | null
  zubLogo?: string
}

export const followUpApi = {
  read: () =>
    ajax<ImportantSettings>('user/importantSettings.json').get().then(ensureNotRefused).then(withoutNulls),
  changePin: (newPin: string) => ajax('user/changePin').post({ newPin }).then(ensureNotRefused),
  save: (settings: object) =>
    sendForToken(() =>
      ajax<{ xsrf_token?: string }>('user/setImportantSettings').post(settings).then(ensureSuccess),
    ),
  reconfirmPrivacy: () => ajax('user/reconfirmPrivacy').get().then(ensureNotRefused),
}
