/*
 * Describes the answers behind the profile form and wraps its requests. Flags and numbers keep
 * their wire form here, so a reader such as loadProfile has to convert them and allow for missing
 * values.
 */
import type { PictureFacts } from '@/common/profile/profilePicture'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import type { WireUser } from '@/core/members/records'
import type { WireAbsence } from '@/core/reference/absenceInfo'
import type { WireGroup } from '@/core/zubs/records'
import type { WireFlag, WireList, WireNumber } from '@/lib/wire'

export interface ProfileAnswer extends Pick<PictureFacts, 'imageInfos'> {
  success: boolean
  user: WireUser & Pick<PictureFacts, 'hasImage'>
  absence?: Partial<Pick<WireAbsence, 'startTime' | 'endTime'>> | null
  absenceStandIn?: WireAbsence['standInList']
  /**
   * One entry per zub; `states` is a list in one text, separated by commas.
   */
  user2zubs?: WireList<{
    zubID: WireNumber
    isActivated: WireNumber
    states?: string | null
    managedBy?: string | null
  }>
  autoLogout?: WireNumber | null
  hideEmail?: WireFlag
  hideTitles?: WireFlag
  forceDateForTimeago?: WireFlag
  startingPage?: string | null
}

/** The groups of other zubs into which an administrator may put a member. Both maps are by zub ID. */
export interface ConnectAnswer {
  /** By group ID; 0 means that there is no free place. */
  connectClearances?: Record<string, Record<string, WireNumber | null> | null> | null
  groupsByZub?: Record<string, WireList<WireGroup>> | null
}

export const profileApi = {
  read: (userID: number) =>
    ajax<ProfileAnswer>('user/settings.json', { params: { userID } }).get().then(ensureSuccess),
  // Unlike the others, this answer is not checked for success; loadProfile goes on without
  // connections if the request fails.
  readConnections: () => ajax<ConnectAnswer>('admin/getConnectForProfile.json').get(),
  // `userChanged` may be the text 'no changes', so test for it before using the record.
  save: (payload: object) =>
    ajax<{ userChanged: WireUser | 'no changes' }>('user/changeUserSettings')
      .post(payload)
      .then(ensureSuccess),
  // Answers with the new member's ID alone, not with a record.
  register: (payload: object) =>
    ajax<{ userID: WireNumber }>('user/register').post(payload).then(ensureSuccess),
}
