/*
 * Moves the selected entries to another category: a picker asks for the target, the server is sent
 * the selection, and a dialog names what stayed behind. useItemAction drives the steps, and the
 * answer of `send` is what `after` and `leave` work with. The target travels inside that answer,
 * so that the list can open it afterwards.
 */
import { FolderInput } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { treeSearch } from '@/common/pickers/trees/treeSearch'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { t } from '@/i18n/lang'
import { parseId, readEach, toFlag, toText, type WireList } from '@/lib/wire'
import type { Selection } from '@/shell/list/selection/useSelection'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

interface MoveAnswer {
  success?: boolean
  /** Why nothing was moved. */
  criticalError?: string | boolean | null
  /** The entries that stayed where they are. */
  unsuccessfulEdits?: WireList<{ name?: string | null; curentVersion?: { title?: string | null } | null }>
}

/** The selection in the form in which the server reads it: `{ '7article': 'article', length: 1 }`. */
export const toItemsList = (entryKeys: readonly string[]): Record<string, string | number> => ({
  ...Object.fromEntries(entryKeys.map((key) => [key, key.replace(/^\d+/, '')])),
  length: entryKeys.length,
})

/**
 * Gives null when there is nothing to do: no category was chosen, or the one already shown. With
 * 12 shown, choosing 12 gives null and choosing 30 gives 30.
 */
async function chooseTarget(zubID: number, shownID: number | null): Promise<number | null> {
  const picker = treeSearch.get(handbookCategories, zubID)
  // The picker opens with the present category ticked; where the entries share none, nothing is
  // ticked.
  picker.selectList(shownID ? [{ ref: String(shownID) }] : [])
  const config = { headline: t('Move selection', 'handbook'), withRoot: true }
  const [chosen] = (await picker.showAllModal(config)) ?? []
  const targetID = parseId(chosen?.ref)
  return targetID === shownID ? null : targetID
}

/**
 * Stays silent when everything was moved. An entry without a name falls back to its current
 * version's title.
 */
async function showWhatStayed({ criticalError, unsuccessfulEdits }: MoveAnswer): Promise<void> {
  const names = readEach(unsuccessfulEdits, ({ name, curentVersion }) => name ?? curentVersion?.title ?? '')
  if (!criticalError && !names.length) return
  const reason = t(
    'The following articles or categories can not be moved due to the lack of editing rights:',
    'handbook',
  )
  // The filter drops the parts that do not apply. If only "Kitchen" stayed and there is no
  // critical error, the lines are the reason and "Kitchen".
  const lines = [toText(criticalError), names.length && reason, ...names].filter(Boolean)
  const dialog = confirmModal.open({
    headline: criticalError ? t('Critical error!', 'handbook') : t('Some items not moved', 'handbook'),
    text: lines.join('\n'),
    buttons: [{ id: 'ok', text: t('OK', 'mobileApp'), variant: 'primary' }],
  })
  await unlessDismissed(dialog)
}

interface Place {
  /** The zub of all selected entries; nothing if they are of several, since none may leave its handbook. */
  zubID: () => number | undefined
  /** The category that all selected entries lie in, if it is one. */
  categoryID: () => number | null
  show: (categoryID: number) => unknown
}

/** Moves the selected articles and categories elsewhere in the same handbook. A failure keeps the selection. */
export function useMoveEntries(selection: Selection<string>, { zubID, categoryID, show }: Place) {
  const moving = useItemAction({
    async ask() {
      // An empty selection or entries of several zubs end here, before the picker opens. A null
      // from the picker becomes false, which calls the move off.
      const ownZub = selection.selectedItems.length > 0 && zubID()
      return ownZub && ((await chooseTarget(ownZub, categoryID())) ?? false)
    },
    async send(_, destinationID) {
      const itemsList = toItemsList(selection.selectedItems)
      const answer = await ajax<MoveAnswer>('article/moveSelection')
        .post({ itemsList, destinationID })
        .then(ensureNotRefused)
      // An error that does not read as set becomes false; otherwise its text is kept for the
      // dialog.
      return { ...answer, criticalError: toFlag(answer.criticalError) && answer.criticalError, destinationID }
    },
    after(_, answer) {
      selection.end()
      // Moved categories change the tree, and the handbook list refreshes itself when the tree
      // differs.
      if (!answer.criticalError) void handbookCategories.refresh()
      // Not awaited, so the dialog does not hold up the steps that follow.
      void showWhatStayed(answer)
    },
    // After a critical error the list stays where it is instead of opening the target.
    leave: (_, { criticalError, destinationID }) => criticalError || show(destinationID),
  })

  return proxyRefs({
    isBusy: computed(() => moving.isBusy),
    actions: computed(() => [
      {
        label: t('Move selection', 'handbook'),
        icon: FolderInput,
        disabled: !zubID(),
        run: () => moving.run(),
      },
    ]),
  })
}
