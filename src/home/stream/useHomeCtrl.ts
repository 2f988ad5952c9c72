/*
 * Runs the home screen: the activity list, its tabs, the default stream, the filter by zub and the
 * new entry for shared files. `list.filters` holds the tab and the zub on show. `stream` reads and
 * writes the tab there, and the list makes its URL and query from it. The default follows from the
 * zub and the saved settings, which `ready` loads before it fixes `startStream` for this visit.
 * The products of the current zub decide which tabs are on offer.
 */
import { Building2, Star } from 'lucide'
import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { intentHandler } from '@/common/uploads/sources/intentHandler'
import { useAction } from '@/core/errors/useAction'
import { routeParams } from '@/core/navigation/routeParams'
import { user } from '@/core/session/user'
import { userSettings } from '@/core/settings/userSettings'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { mayReadMoments } from '@/shell/menu/menuRights'
import type { HeaderState } from '@/shell/header/pageHeader'
import { useScreen } from '@/shell/screen/useScreen'
import { chooseOne } from '@/ui/dialogs/sheets'
import type { Choice } from '@/ui/fields/choice'
import { useAnnouncements } from '../announcements/useAnnouncements'
import { useNewEntry } from '../create/useNewEntry'
import {
  defaultStreamOf,
  defaultStreamSettings,
  SETTINGS_MODULE,
  type HomeTab,
  type StreamType,
} from './streams'
import { useActivityStream } from './useActivityStream'

/**
 * With no current zub, no product counts as present, so the activity stream is locked then.
 */
const hasProduct = (product: string) => zubGlobals.zub?.products.includes(product) ?? false

interface HomeOptions {
  hasMomentsFeed: boolean
  /** What can be done with the stream on show. */
  streamMenu: () => NonNullable<HeaderState['menu']>
}

export function useHomeCtrl({ hasMomentsFeed, streamMenu }: HomeOptions) {
  const newEntry = useNewEntry()
  const lockActivities = computed(() => !hasProduct('activityStream'))
  const defaultStream = computed(() => defaultStreamOf(zubGlobals.zub, userSettings.get(SETTINGS_MODULE)))
  /** The one that this visit has begun with. Settings that come later must not lead to another tab. */
  const startStream = shallowRef<StreamType>()

  async function openForSharedFiles(): Promise<void> {
    if (!(await newEntry.open())) intentHandler.clearLatest()
  }

  // At once, because the list takes the flag out of the address again.
  watch(
    () => routeParams.get('selectEntry'),
    (isAsked) => isAsked && openForSharedFiles(),
    { immediate: true, flush: 'sync' },
  )

  const list = useActivityStream({
    path: '/home',
    defaults: {
      // As a getter it is worked out at each reading. It follows the settings until `ready` has
      // set `startStream`, and then stays the same until a new default is chosen.
      get type() {
        return startStream.value ?? defaultStream.value
      },
    },
    // The settings have to be there first, or the visit would be fixed to a stream before the
    // member's choice is known. `??=` keeps the first value if this runs again.
    async ready() {
      await userSettings.load()
      startStream.value ??= defaultStream.value
    },
    adjust: () => ({ selectEntry: undefined }),
    // A locked stream and the notifications tab both use the full notification list. Otherwise the
    // activities are asked for, also while the board is on show.
    url: ({ type }) =>
      lockActivities.value || type === 'Notifications' ? 'notifications/all' : 'activities.json',
    // The server knows no stream of that name.
    query: (params) => ({ ...params, type: params.type === 'Dashboard' ? defaultStream.value : params.type }),
  })

  const tabs = computed(() => {
    // Tabs that do not apply stand as `false` and are filtered out below. Notifications has no
    // condition, so at least one tab remains.
    const all: (Choice<HomeTab> | false)[] = [
      !lockActivities.value && { value: 'Activitystream', label: t('Activitystream', 'home') },
      { value: 'Notifications', label: t('Notifications', 'home') },
      hasMomentsFeed && mayReadMoments() && { value: 'Moments', label: t('Moments', 'home') },
      hasProduct('dashboard') && { value: 'Dashboard', label: t('Dashboard', 'home') },
    ]
    return all.filter((tab) => tab !== false)
  })

  // A filter may name a tab that is not on offer, such as Moments without the right to read them.
  // The first tab is then shown as chosen: Activitystream, or Notifications if the stream is
  // locked. The filter itself is not changed by this.
  const stream = computed<HomeTab>({
    get: () =>
      (tabs.value.find(({ value }) => value === list.filters.type) ?? tabs.value[0])?.value ??
      'Notifications',
    set: (type) => void list.setFilters({ type }),
  })

  // The tab changes before anything is saved, and the records are saved one after another. If one
  // fails, the loop ends there: the tab stays changed, and so do the records saved before it.
  const setDefaultStream = useAction(async (type: StreamType) => {
    await list.setFilters({ type })
    startStream.value = type
    for (const setting of defaultStreamSettings(type, userSettings.get(SETTINGS_MODULE))) {
      await userSettings.setSettingsFor(setting)
    }
  })

  async function chooseDefaultStream(): Promise<void> {
    // Moments and the board cannot be a default. Leaving them out here also narrows the type to
    // what `setDefaultStream` accepts.
    const options = tabs.value.flatMap(({ value, label }) =>
      value === 'Moments' || value === 'Dashboard' ? [] : { value, label },
    )
    // The menu label serves as the title, without the closing colon or dash and the space before
    // it: "Default stream:" becomes "Default stream".
    const title = t('Default stream:', 'home').replace(/\s*[:：៖-]$/, '')
    const type = await chooseOne({ title, options, selected: defaultStream.value })
    if (type) await setDefaultStream.run(type)
  }

  async function chooseZub(): Promise<void> {
    const zubID = await chooseOne({
      title: t('Network', 'user'),
      options: [
        { value: 0, label: t('All', 'user') },
        ...user.getSortedZubs().map(({ ID, name }) => ({ value: ID, label: name })),
      ],
      selected: toNumber(list.filters.zubID),
    })
    // 0 stands for all and lifts the filter, whereas undefined means that nothing was chosen and
    // leaves the filter as it is.
    if (zubID !== undefined) await list.setFilters({ zubID: zubID || undefined })
  }

  useScreen(() => ({
    title: t('Home', 'header'),
    subTitle: zubGlobals.zub?.name,
    // The screen has a search field of its own.
    search: false,
    menu: [
      ...streamMenu(),
      zubs.size() > 1 && { label: t('Network', 'user'), icon: Building2, run: chooseZub },
      !lockActivities.value && {
        label: `${t('Default stream:', 'home')} ${tabs.value.find(({ value }) => value === defaultStream.value)?.label ?? ''}`,
        icon: Star,
        run: chooseDefaultStream,
      },
    ],
  }))

  return proxyRefs({
    list,
    tabs,
    stream,
    newEntry,
    filteredZubID: computed(() => toNumber(list.filters.zubID) || undefined),
    filteredZubName: computed(() => zubs.getName(toNumber(list.filters.zubID))),
    ...useAnnouncements(() => hasProduct('announcements'), list),
  })
}
