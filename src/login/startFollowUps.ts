import { defineAsyncComponent, type Component } from 'vue'
import { setFollowUpOpener } from '@/core/session/detours/confirmationDetour'
import { setLoginOpener } from '@/core/session/detours/loginDetour'
import { dialogs, type DialogRank } from '@/ui/dialogs/dialogs'

const ImportantSettingsScreen = defineAsyncComponent(
  () => import('./firstSettings/ImportantSettingsScreen.vue'),
)
const ReconfirmPrivacyScreen = defineAsyncComponent(() => import('./privacy/ReconfirmPrivacyScreen.vue'))

const openAbove = (screen: Component, rank?: DialogRank) =>
  dialogs.open(screen, {}, { persistent: true, outlivesScreen: true, rank }).result

/** What the server asks of a member at work covers their screen, and does not replace it. */
export function startFollowUps(): void {
  setFollowUpOpener((step) =>
    openAbove(step === 'reconfirmPrivacy' ? ReconfirmPrivacyScreen : ImportantSettingsScreen),
  )
  // Loaded first: where that fails, the app can still start anew with the login screen.
  setLoginOpener(async () => openAbove((await import('./again/LoginAgainScreen.vue')).default, 'session'))
}
