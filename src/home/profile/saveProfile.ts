/*
 * Sends a profile to the server and brings the running session in line with the answer. saveMember
 * handles an existing member and asks first when the login name would change; registerMember
 * handles a new one and may first offer a welcome message. Both refresh the session after the
 * request has succeeded. A dialog that is dismissed rejects before anything is sent.
 */
import { toUser, type UserRecord } from '@/core/members/records'
import { areaLocks } from '@/core/members/role/areaLocks'
import { absenceInfo } from '@/core/reference/absenceInfo'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { escapehtml } from '@/lib/text'
import { within } from '@/lib/within'
import { toNumber } from '@/lib/wire'
import { isUser } from '@/shell/members/memberFacts'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { Profile } from './profile'
import { profileApi } from './profileApi'
import WelcomeMessageSheet from './WelcomeMessageSheet.vue'

/** The save is told all the same while a catalogue is still loading. */
const LONGEST_CATALOGUE_MS = 3000

interface WelcomeChoice {
  sendWelcomeMessage: boolean
  changes?: { text: string }
}

/**
 * Resolves on confirmation alone; another button throws DialogDismissed, which stops saveMember
 * before its request. The text is rendered as HTML, so the name has to be escaped.
 */
async function confirmLoginName(name: string): Promise<void> {
  const text = t('The changes you made affect the login name, the new login name is as follows:', 'user')
  const { id } = await confirmModal.openInApp({
    headline: `${t('Login name changed to', 'user')}: ${name}`,
    html: true,
    text: `${escapehtml(text)} <b>${escapehtml(name)}</b>`,
    buttons: [
      { id: 'cancel', text: t('Cancel', 'user') },
      { id: 'confirm', text: t('Confirm', 'user'), variant: 'primary' },
    ],
  }).result
  if (id !== 'confirm') throw new DialogDismissed('cancel')
}

/** Called once the save has succeeded. A failure here must not look like a failed save. */
async function reassembleSession(member: UserRecord): Promise<void> {
  await user
    .initSession(member, { fresh: true })
    .catch((error: unknown) => console.warn('The session could not be refreshed', error))
}

/** Resolves with the member's ID, or with nothing when the server found no change. */
export async function saveMember(
  loaded: UserRecord,
  profile: Profile,
  payload: object,
): Promise<number | undefined> {
  // Both sides are trimmed, so added spaces around a name don't raise the question.
  const [givenName, surName] = [profile.givenName.trim(), profile.surName.trim()]
  if (givenName !== loaded.givenName?.trim() || surName !== loaded.surName?.trim())
    await confirmLoginName(`${givenName} ${surName}`)

  const { userChanged } = await profileApi.save(payload)
  // The server answers with either the text 'no changes' or a member record, and only the record
  // can be converted.
  const changed = userChanged === 'no changes' ? undefined : toUser(userChanged)
  const { autoLogout, hideEmail, hideTitles, forceDateForTimeago, startingPage } = profile
  // False when somebody else is edited, and spreading false into an object adds nothing. For the
  // member's own profile, the settings from the form are laid over the server's record.
  const own = isUser(loaded.ID) && {
    ...changed,
    autoLogout,
    hideEmail,
    hideTitles,
    forceDateForTimeago,
    startingPage,
  }
  // Always the signed-in member, even when another profile was saved, because the session belongs
  // to them.
  const me = { ...user.get(), ...own }

  await reassembleSession(me)
  // Runs after the session refresh. Somebody else's record is passed on as the server returned it,
  // the member's own with the session's other fields kept.
  if (changed) user.updateUser(own ? me : changed)
  // What the member is told next should be in the language that they have just chosen.
  if (own) await within(LONGEST_CATALOGUE_MS, user.updateCurrentLanguage()).catch(() => undefined)
  void absenceInfo.refresh()
  return changed?.ID
}

/**
 * Opens the sheet only for a member whose isExternal doesn't list the handovers area, in a zub
 * that has both products and a welcome template. Otherwise it resolves at once without a message.
 */
function askForWelcomeMessage(
  { givenName, surName, isExternal, welcomeText }: Profile,
  zubID: number,
): Promise<WelcomeChoice> {
  const isOffered =
    !isExternal?.includes(areaLocks.handovers) &&
    ['welcomeMessage', 'handovers'].every((product) => user.hasProduct(product, zubID)) &&
    toNumber(zubs.get()[zubID]?.welcomeTemplate) > 0
  if (!isOffered) return Promise.resolve({ sendWelcomeMessage: false })
  const sheet: DialogHandle<WelcomeChoice> = dialogs.open(WelcomeMessageSheet, {
    name: `${givenName} ${surName}`,
    words: welcomeText,
  })
  return sheet.result
}

/** Resolves with the new member's ID. */
export async function registerMember(zubID: number, profile: Profile, payload: object): Promise<number> {
  // Awaited before the registration, so dismissing the sheet leaves no half-made member behind.
  const { sendWelcomeMessage, changes } = await askForWelcomeMessage(profile, zubID)
  // Kept on the profile so that another attempt after a failed request opens the sheet with the
  // same words.
  profile.welcomeText = changes?.text
  const request = { ...payload, sendWelcomeMessage, customWelcomeMessageInfos: changes }
  const { userID } = await profileApi.register(request)
  await reassembleSession(user.get())
  return toNumber(userID)
}
