import { Bell, BellOff, BellPlus, Flag, Megaphone, Printer } from 'lucide'
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { useMemorize } from '../watchList/useMemorize'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { toast } from '@/ui/toast/toast'
import type { AnnouncedItem } from '../announcements/announcementRecord'
import { announcements } from '../announcements/announcements'
import { ignoreFeature, type RoleEntries } from '../ignoring/ignoreFeature'
import type { ReportEntity } from '../moderation/moderationApi'
import { moderationReportModal } from '../moderation/moderationModals'
import { useItemAction } from './useItemAction'

/** A post or an article by its `ID`, or an item of the task family or an appointment by its pair. */
interface MenuItem {
  ID?: number
  taskID?: number
  dayID?: number
  zubID: number
  type?: string
  createrID?: number
  roles?: RoleEntries
  /** In place of the roles, where those say something else. */
  ignoreEntities?: RoleEntries
}

export interface ItemMenuOptions<Item extends MenuItem> {
  item: () => Item | undefined
  /** What the watch list knows the item as. */
  itemType: MaybeRefOrGetter<string>
  /** Whether the member hears of the item without asking for it. */
  isInvolved: (item: Item) => boolean
  /** False where the member has no say in that. */
  mayMute?: (item: Item) => boolean
  observe: (item: Item) => Promise<unknown>
  reload: () => unknown
  print: (item: Item) => unknown
  /** What the home page shows of it. */
  announced: (item: Item) => AnnouncedItem
}

const entityOf = ({ ID = 0, taskID, dayID = 0, type }: MenuItem, itemType: string): ReportEntity =>
  taskID
    ? { entity: type ?? itemType, entityMapping: { taskID, dayID } }
    : { entity: itemType, entityMapping: { ID } }

/** What the header's menu offers for every kind of item. An area puts its own rows around these. */
export function useItemMenu<Item extends MenuItem>(options: ItemMenuOptions<Item>) {
  const { isInvolved, mayMute = () => true, observe, reload, print, announced } = options
  const itemType = () => toValue(options.itemType)
  const { isMemorized, isFavored, actions: listRows } = useMemorize(itemType, options.item)
  const ignoring = computed(() => {
    const item = options.item()
    return reactive(ignoreFeature.init(item?.ignoreEntities ?? item?.roles))
  })

  /** These changes cannot be seen on the screen. */
  const confirm = (isDone: unknown) => isDone !== false && toast.success(t('Saved', 'mobileApp'))
  const muting = useItemAction({
    isRepeatable: true,
    send: ({ item, how }: { item: Item; how: 'ignore' | 'unignore' }) =>
      ignoreFeature[how](ignoring.value, itemType(), item),
    after: (_, isDone) => confirm(isDone),
  })
  const observing = useItemAction({
    isRepeatable: true,
    send: observe,
    after: async () => {
      confirm(true)
      await reload()
    },
  })
  const announcing = useAction(async (item: Item) =>
    confirm((await announcements.announceItem(announced(item))) !== undefined),
  )

  function notificationRow(item: Item): MenuAction | undefined {
    const change = (how: 'ignore' | 'unignore') => () => muting.run({ item, how })
    if (ignoring.value.isIgnorer)
      return { label: t('Turn on notifications', 'tasks'), icon: Bell, run: change('unignore') }
    if (!isInvolved(item))
      return { label: t('Observe', 'tasks'), icon: BellPlus, run: () => observing.run(item) }
    if (!mayMute(item)) return undefined
    return { label: t('Turn off notifications', 'tasks'), icon: BellOff, run: change('ignore') }
  }

  const rows = computed(() => {
    const item = options.item()
    if (!item) return []
    return [
      ...listRows.value,
      notificationRow(item),
      { label: t('Print as PDF', 'pdf'), icon: Printer, run: () => print(item) },
      announcements.canAnnounce(item) && {
        label: t('Show on home page', 'home'),
        icon: Megaphone,
        run: () => announcing.run(item),
      },
      item.createrID !== user.get().ID && {
        label: t('Report content', 'comments'),
        icon: Flag,
        run: () => moderationReportModal.open({ entity: entityOf(item, itemType()) }),
      },
    ].flatMap((row): MenuAction[] => (row ? [row] : []))
  })

  return { rows, ignoring, isMemorized, isFavored }
}
