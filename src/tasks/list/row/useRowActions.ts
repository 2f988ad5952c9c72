/*
 * Gives a list row its status buttons and the menu of its actions. A choice in either goes through
 * `run` to `changeStatus`, which reports back by `show` and `changed`; both publish the new item
 * on `rootBus`, and nothing here writes to `props.item`. The menu loads the item's actions before
 * it opens, so it can offer more than the row holds at that time.
 */
import { computed } from 'vue'
import { tellOutdated } from '@/common/sending/sendOnce'
import { useAction } from '@/core/errors/useAction'
import { rememberPlace } from '@/core/navigation/rememberPlace'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { openMenu } from '@/ui/dialogs/sheets'
import { toast } from '@/ui/toast/toast'
import { lookOf, nextActionOf } from '../../actions/actionLooks'
import { useStatusChange } from '../../actions/useStatusChange'
import { isChecklistIncomplete } from '../../item/checklistProgress'
import { loadExtraItemDetailByType, withActions } from '../../item/listingDetails'
import { offeredActions } from '../../item/offeredActions'
import type { TaskActionRecord, TaskRecord } from '../../item/taskRecord'

/** The member's own actions, then those for all. Changes need the detail's form. */
function rowActionsOf(item: TaskRecord): TaskActionRecord[] {
  const { own, forAll } = offeredActions(item, user.get().ID)
  return [...own, ...forAll].filter(({ action }) => action !== 'dispatchWithChanges')
}

export function useRowActions(props: { item: TaskRecord; checksChecklist?: boolean }) {
  const actions = computed(() => rowActionsOf(props.item))

  function update(item: TaskRecord): void {
    rootBus.emit('itemUpdated', item)
    // The row is that of its former day.
    if (item.dayID !== props.item.dayID) tellOutdated()
  }

  const changeStatus = useStatusChange({
    // The row keeps its buttons.
    show: async (item) => update(await withActions(item)),
    // Undefined means that the checklist wasn't looked at: the list doesn't ask for it, or the
    // item has no quests.
    hasOpenQuests: (item) =>
      props.checksChecklist && item.clMeta?.questCount ? isChecklistIncomplete(item) : undefined,
    // The new item is published before its actions are fetched, so its state needn't wait for
    // them. If that fetch fails, the item stays as published and no error is raised.
    changed(item) {
      update(item)
      if (item.actions) return
      // The row has its buttons back as soon as the server has told them.
      withActions(item).then(
        (whole) => rootBus.emit('itemUpdated', whole),
        () => undefined,
      )
    },
  })
  const run = (action: TaskActionRecord) => changeStatus(props.item, action)

  const menu = useAction(async () => {
    // Taken before the wait, so that no menu opens if the member has gone elsewhere by the time
    // the actions arrive.
    const isThere = rememberPlace()
    const item = await loadExtraItemDetailByType(props.item, 'actions')
    if (!isThere()) return
    const rows = rowActionsOf(item).map((action) => ({
      label: action.text,
      ...lookOf(action),
      run: () => run(action),
    }))
    if (rows.length) await openMenu(rows, { title: t('Change status', 'tasks'), subtitle: item.title })
    else toast.show(t('No action available to you', 'tasks'))
  })

  return { actions, next: computed(() => nextActionOf(actions.value)), run, openActions: menu.run }
}
