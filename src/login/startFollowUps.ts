import { defineAsyncComponent } from 'vue'
import { setFollowUpOpener } from '@/core/session/detours/confirmationDetour'
import { dialogs } from '@/ui/dialogs/dialogs'

const ImportantSettingsScreen = defineAsyncComponent(
  () => import('./firstSettings/ImportantSettingsScreen.vue'),
)
const ReconfirmPrivacyScreen = defineAsyncComponent(() => import('./privacy/ReconfirmPrivacyScreen.vue'))

/** What the server asks of a member at work covers their screen, and does not replace it. */
export function startFollowUps(): void {
  setFollowUpOpener((step) => {
    const screen = step === 'reconfirmPrivacy' ? ReconfirmPrivacyScreen : ImportantSettingsScreen
    return dialogs.open(screen, {}, { persistent: true, outlivesScreen: true }).result
  })
}
