/*
 * Backs the screen that asks for renewed consent to the privacy terms. It reads the settings of
 * the shared follow-up, offers whether and until when skipping is possible, and ends the follow-up
 * once consent is given.
 */
import { computed, proxyRefs } from 'vue'
import { getDateText } from '@/core/dates/dateTexts'
import { useAction } from '@/core/errors/useAction'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { toFlag } from '@/lib/wire'
import { outside } from '@/platform/outside'
import { getPrivacyUrl } from '@/shell/screen/getPrivacyUrl'
import { followUpApi } from '../followUpApi'
import { useFollowUp } from '../useFollowUp'

export function useReconfirmPrivacyCtrl() {
  const followUp = useFollowUp()

  const accept = useAction(async () => {
    await followUpApi.reconfirmPrivacy()
    // Reached only when the server has taken the consent; a failure leaves the follow-up open.
    followUp.finish()
  })

  function openPrivacyTerms(): void {
    // The wording counts only while a zub is set; otherwise the address is built from an empty
    // one.
    const wording = zubGlobals.zub && followUp.settings?.wordMapping
    outside.open(getPrivacyUrl(wording ?? {}, followUp.settings?.language ?? 'en'))
  }

  return proxyRefs({
    followUp,
    allowSkip: computed(() => toFlag(followUp.settings?.allowSkip)),
    skipEnd: computed(() => getDateText(followUp.settings?.skipEnd)),
    accept: accept.run,
    isAccepting: accept.isBusy,
    openPrivacyTerms,
  })
}
