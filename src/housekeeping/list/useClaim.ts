/*
 * Lets a member claim work: it asks for confirmation, sends the acceptance and has the list read
 * again. `findOut` can settle whether a claim took effect by looking at the work's details.
 */
import { useItemAction } from '@/common/item/useItemAction'
import { thereIf } from '@/core/errors/outcome'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { detailApi } from '../detail/detailApi'
import { primaryTaskOf, workUnitName } from '../works/workFacts'
import type { WorkGroupRecord } from '../works/workRecords'
import { acceptWork } from './workListApi'

/**
 * `reload` has to return a promise: `finally` waits for it, so the action ends only after the list
 * has been read again. If it rejected, its error would replace the outcome of the claim.
 */
export function useClaim(reload: () => Promise<void>) {
  return useItemAction({
    nameOf: ({ workUnit }) => workUnitName(workUnit),
    ask(work: WorkGroupRecord) {
      // Unit and task, such as "101: Filter". Without a task the colon goes too.
      const name = [workUnitName(work.workUnit), primaryTaskOf(work)?.name].filter(Boolean).join(': ')
      return askToConfirm({
        headline: t('Claim ', 'housekeeping') + name,
        text: t('Are you sure you want to claim %name?', 'housekeeping', { '%name': name }),
        cancel: t('Cancel', 'admin'),
        confirm: t('Claim', 'housekeeping'),
      })
    },
    // After a refusal too: somebody else may have been quicker.
    send: ({ ID }): Promise<unknown> => acceptWork(ID).finally(reload),
    // Work taken by another member counts as not claimed.
    findOut: async ({ ID }) => thereIf((await detailApi.details(ID)).work.userID === user.get().ID),
  })
}
