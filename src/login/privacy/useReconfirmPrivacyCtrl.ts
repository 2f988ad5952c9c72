import { computed } from 'vue'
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
  const { settings, finish } = followUp

  const accept = useAction(async () => {
    await followUpApi.reconfirmPrivacy()
    finish()
  })

  function openPrivacyTerms(): void {
    const wording = zubGlobals.zub && settings.value?.wordMapping
    outside.open(getPrivacyUrl(wording ?? {}, settings.value?.language ?? 'en'))
  }

  return {
    ...followUp,
    allowSkip: computed(() => toFlag(settings.value?.allowSkip)),
    skipEnd: computed(() => getDateText(settings.value?.skipEnd)),
    accept: accept.run,
    isAccepting: accept.isBusy,
    openPrivacyTerms,
  }
}
