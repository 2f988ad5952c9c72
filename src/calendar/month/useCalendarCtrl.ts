/*
 * Drives the calendar from its address, which holds the view, the day and the search. The day
 * gives the month, the month the days of the grid, and these the range to load; what arrives is
 * filtered by hidden calendars and spread over the days. Changes go the other way: the setters
 * write a tidied patch to the address, and the computed values follow. Hidden calendars come from
 * a composable of their own, but the filter sheet reaches them and the search through one host.
 */
import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { useLoad } from '@/core/http/useLoad'
import { router } from '@/core/navigation/router'
import { openManageSettingsModal } from '@/shell/list/filters/openManageSettingsModal'
import { savedFiltersOf } from '@/core/settings/savedFiltersOf'
import { user } from '@/core/session/user'
import { lang, t } from '@/i18n/lang'
import { addMonths, clearTime, getToday, plusDays } from '@/lib/dates/calendar'
import { chosenDay, inAddress } from '@/lib/dates/chosenDay'
import { formatDate } from '@/lib/dates/format'
import { getDateFromText, toStamp } from '@/lib/dates/stamps'
import { afterPaint } from '@/lib/dom/afterPaint'
import { path } from '@/lib/path'
import type { BarConfig, BarHost } from '@/shell/list/bar/barConfig'
import { applyPatch, type FilterPatch, type Filters } from '@/shell/list/filters/filters'
import { useListAddress } from '@/shell/list/filters/useListAddress'
import type { SavedFilters } from '@/shell/list/filters/useSavedFilters'
import CalendarChoice from '../calendars/CalendarChoice.vue'
import { calendars } from '../calendars/calendars'
import { hiddenIn, toHiddenText } from '../calendars/hiddenFilter'
import { hiddenBy, useHiddenCalendars } from '../calendars/useHiddenCalendars'
import type { EventEntry } from '../event/eventRecord'
import { eventsApi } from '../event/eventsApi'
import { distribute, monthGrid } from './monthGrid'

/**
 * The form of the date in the address. `getDateFromText` has to be able to read it back.
 */
const toText = (day: Date) => formatDate(day, 'DD.MM.YYYY')

/** The address's parameters in their usual form. Without a date it shows today, and goes on with the days. */
function tidy({ view, date, search }: Filters): Filters {
  const named = getDateFromText(date)
  // In seconds, hence the factor 1000 below. If no day comes back, the date is left out and `day`
  // falls back on today.
  const day = named && chosenDay(toStamp(clearTime(named)))
  return applyPatch(
    {},
    { view: view === 'day' ? 'day' : 'month', date: day ? toText(new Date(day * 1000)) : undefined, search },
  )
}

/** The member's appointments by month and by day. Which day is shown is in the address. */
export function useCalendarCtrl() {
  const address = useListAddress({
    path: '/calendar',
    enter: tidy,
    follow: tidy,
    // Wrapped in a function, because `reload` is declared further down and cannot be read yet at
    // this point.
    onRepeat: () => void reload(),
  })
  const { hiddenCalendars, hide } = useHiddenCalendars()

  const view = computed(() => (address.params.value.view === 'day' ? 'day' : 'month'))
  const search = computed(() => address.params.value.search ?? '')
  // A number and not a Date, since two Date objects for the same day would count as different
  // values.
  const day = computed(() => clearTime(getDateFromText(address.params.value.date) || getToday()).getTime())
  /** Months since the year 0, so that the grid stays while the day moves within its month. */
  const monthIndex = computed(() => {
    const date = new Date(day.value)
    return date.getFullYear() * 12 + date.getMonth()
  })
  // Takes the index apart again: March 2026 is 2026 * 12 + 2 = 24314, which gives back the year
  // 2026 and the month 2, counted from 0.
  const days = computed(() => monthGrid(new Date(Math.floor(monthIndex.value / 12), monthIndex.value % 12)))

  const list = useLoad(() => calendars.load())
  // The value of the second function stays the same while the day moves within its month. During a
  // search it is the text alone, so a step to another month does not change it either.
  const load = useLoad(
    () => {
      const [first, last] = [days.value[0], days.value.at(-1)]
      if (search.value || !first || !last) return eventsApi.cachedSearch(search.value)
      // The range is that of the grid and reaches beyond the month: for March 2026 it runs from
      // February 23 to April 5.
      return eventsApi.cachedRange(toStamp(first), toStamp(last))
    },
    () => search.value || monthIndex.value,
  )

  const reload = () => Promise.all([list.askAgain(), load.askAgain()])

  // Filtered here and not in the request, so hiding or showing a calendar needs no new load.
  const shown = computed(() =>
    (load.data.value ?? []).filter(({ calendarID }) => !hiddenCalendars.value.includes(calendarID)),
  )
  // Tells a search that found nothing from one whose finds are partly or wholly in hidden
  // calendars: 5 found and 3 shown gives true.
  const hasHiddenResults = computed(
    () => search.value !== '' && shown.value.length < (load.data.value?.length ?? 0),
  )
  const byDay = computed(() => distribute(shown.value, days.value))

  // The grid answers a step to another month. The day's list is drawn a frame later.
  const drawn = shallowRef<readonly EventEntry[]>()
  watch(load.data, async (entries) => {
    await afterPaint()
    drawn.value = entries
  })
  // Compares the arrays themselves, not their content. From the arrival of new entries until the
  // next paint the two differ, which holds the list back.
  const isListDue = computed(() => !load.data.value || drawn.value === load.data.value)
  // While the list is not due, this returns its own previous result, so drawing the grid does not
  // have to wait for a new list. On the first run there is none, hence the empty array.
  const listedByDay = computed<typeof byDay.value>((before) =>
    isListDue.value ? byDay.value : (before ?? []),
  )
  /** Those of the chosen day; of a search, all that it has found. */
  const events = computed(() => {
    // Copied first, as `sort` works in place and would reorder the array that `shown` holds for
    // its other readers.
    if (search.value) return [...shown.value].sort((a, b) => a.startTime - b.startTime)
    return listedByDay.value[days.value.findIndex((date) => date.getTime() === day.value)] ?? []
  })

  // The patch is laid over the latest address, so what it does not name carries over. An empty
  // patch only tidies, which is what the watcher below needs.
  const change = (patch: FilterPatch) => address.write(tidy(applyPatch(address.latest(), patch)))
  // A day that `inAddress` turns down is written as no date, which leads back to today.
  const setCurrentDay = (date: Date) => change({ date: inAddress(toStamp(date)) ? toText(date) : undefined })
  // The chosen day may have been reached.
  watch(
    () => getToday().getTime(),
    () => void change({}),
  )
  // `changeTime(1, 0)` is the next day, `changeTime(0, -1)` the month before. Without a date in
  // the address the step counts from today.
  function changeTime(moreDays: number, months: number) {
    const from = getDateFromText(address.latest().date) || getToday()
    return setCurrentDay(plusDays(addMonths(from, months), moreDays))
  }

  // Getters, so that each read sees the current settings and hidden calendars. Plain values would
  // stay as they were when the object was made.
  const savedFilters: SavedFilters = {
    get records() {
      return savedFiltersOf('calendar')
    },
    get selectedFilterId() {
      // Compared as text, since two arrays with the same content are not equal. Of several filters
      // that hide the same calendars the first counts as selected.
      const hidden = toHiddenText(hiddenCalendars.value)
      return (
        savedFiltersOf('calendar').find(({ settings }) => toHiddenText(hiddenBy(settings)) === hidden)?.ID ??
        null
      )
    },
    loadSavedFilter(record) {
      hide(hiddenBy(record.settings))
      return Promise.resolve()
    },
    openManageSavedFiltersModal(saveCurrent) {
      // The settings name the calendars that are shown, while the state holds the hidden ones. Of
      // 1, 2 and 3 with 2 hidden, this keeps 1 and 3.
      const selectedCalendars = calendars
        .getArray()
        .flatMap(({ ID }) => (hiddenCalendars.value.includes(ID) ? [] : ID))
      return openManageSettingsModal({
        module: 'calendar',
        settings: saveCurrent ? { selectedCalendars, view: view.value } : undefined,
      })
    },
  }

  /** One object throughout: the filter sheet keeps it while it is open. */
  const host: BarHost = {
    get filters() {
      return applyPatch({}, { search: search.value, hiddenCalendars: toHiddenText(hiddenCalendars.value) })
    },
    defaults: {},
    searchKey: 'search',
    savedFilters,
    setFilters(patch) {
      // Asks for the key and not for its value, as a patch that clears a filter can name it with
      // undefined and must still take effect.
      if ('hiddenCalendars' in patch) hide(hiddenIn(applyPatch({}, patch)))
      if ('search' in patch) void change({ search: patch.search })
    },
  }

  const bar = computed((): BarConfig => ({
    filters: [
      {
        kind: 'custom',
        keys: ['hiddenCalendars'],
        label: t('Calendars', 'home'),
        component: CalendarChoice,
        describe() {
          // Inactive calendars count on neither side: of four, with one inactive and one of the
          // others hidden, the text says 2 of 3.
          const active = calendars.getArray().filter(({ isActive }) => isActive)
          const shown = active.filter(({ ID }) => !hiddenCalendars.value.includes(ID))
          return t('%count of %total calendars', 'calendar', {
            '%count': shown.length,
            '%total': active.length,
          })
        },
      },
    ],
    create: {
      kinds: [
        {
          label: t('New appointment', 'tasks'),
          zubs: user
            .getSortedZubs()
            .filter(({ ID, products }) => products.includes('calendar2') && calendars.mayCreateIn(ID)),
        },
      ],
      createItem: (zubID) =>
        router.push({
          path: path`/calendar/createApp/${zubID}`,
          query: { date: address.params.value.date },
        }),
    },
  }))

  const title = computed(() => {
    const date = new Date(day.value)
    const month = `${lang.month(date.getMonth())} ${date.getFullYear()}`
    if (search.value) return `${t('Search', 'calendar')} "${search.value}" - ${month}`
    return view.value === 'day' ? `${lang.day(date.getDay())}, ${date.getDate()}. ${month}` : month
  })

  // Callers read the refs without `.value`. Taking a value out by destructuring would cut it off
  // from later changes.
  return proxyRefs({
    view,
    search,
    day,
    today: computed(() => getToday().getTime()),
    month: computed(() => monthIndex.value % 12),
    days,
    byDay,
    events,
    hasHiddenResults,
    load,
    isListLoading: computed(() => load.isLoading.value || !isListDue.value),
    reload,
    host,
    bar,
    title,
    setView: (value: 'month' | 'day') => change({ view: value }),
    setCurrentDay,
    changeTime,
    showCalendarEntry: ({ taskID, dayID }: EventEntry) =>
      router.push(path`/calendar/detail/${taskID}/${dayID}`),
  })
}
