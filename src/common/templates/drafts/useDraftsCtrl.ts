/*
 * Holds the list of drafts for a screen: it is read anew on each `draftChange`, while a confirmed
 * removal takes its entry out of the loaded list directly.
 */
import { computed, proxyRefs } from 'vue'
import { useLoad, type Load } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { ifMissing } from '../../sending/ifGone'
import { useItemAction } from '../../item/useItemAction'
import type { TemplateRecord } from '../templateRecord'
import { deleteDraft, fetchDrafts } from '../templatesApi'
import { openDraft } from './draftIntent'
import { sentDrafts } from './sentDrafts'

export function useDraftsCtrl() {
  // When `fetchDrafts` gives nothing, the list read before stays instead of being emptied. The
  // type is spelled out because the callback refers to `load` itself.
  const load: Load<TemplateRecord[] | undefined> = useLoad(
    async () => (await fetchDrafts()) ?? load.data.value,
  )
  // Tries again what an earlier removal left behind. The list does not wait for it.
  void sentDrafts.removeOver()
  rootBus.on('draftChange', () => void load.reload())

  const removal = useItemAction({
    ask: (_: TemplateRecord) =>
      askToConfirm({
        headline: t('Delete draft', 'templates'),
        text: t('Do you really want do delete this draft?', 'templates'),
        confirm: t('Delete', 'templates'),
        cancel: t('Cancel', 'templates'),
        danger: true,
      }),
    send: (draft): Promise<unknown> => deleteDraft(draft),
    findOut: (draft) => ifMissing(fetchDrafts(), draft.ID),
    after: (draft) => {
      load.data.value = load.data.value?.filter(({ ID }) => ID !== draft.ID)
    },
  })

  // `drafts` is also empty before anything has loaded; only `load` tells the difference.
  return proxyRefs({
    drafts: computed(() => load.data.value ?? []),
    load,
    removeDraft: removal.run,
    openDraft,
  })
}
