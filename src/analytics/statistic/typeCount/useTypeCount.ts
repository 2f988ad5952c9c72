/*
 * Loads the counts for one tree and keeps the member's place in it, from which the bars, bread
 * crumbs and headings are computed. The inputs choose a source, which settles the endpoints, the
 * tree and the list filter. Its two answers, counts by node and counts by typed text, are kept
 * apart until the charts combine them. Tapping a bar either moves the place, and everything
 * computed follows, or opens the list of entries.
 */
import { computed, proxyRefs, ref, watch } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { saveSpreadsheet } from '@/core/files/spreadsheetFile'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { t, tKey } from '@/i18n/lang'
import { formatDate } from '@/lib/dates/format'
import { listOpener, zubOf } from '../contract/itemFamily'
import type { StatisticInputs } from '../contract/statisticInputs'
import { useStatistic } from '../contract/useStatistic'
import { countEndpoint, countSourceOf, manualEndpoint } from './countSource'
import { countsBelow, MANUAL, overviewOf, toRows, topOf, type CountRow, type CountsAnswer } from './countTree'

/** Counts by the nodes of a tree, and the member's way down that tree. */
export function useTypeCount(inputs: () => StatisticInputs) {
  const source = computed(() => countSourceOf(inputs()))
  const zubID = computed(() => zubOf(inputs()))

  // Only a tree other than the tool's main one sends a `treeKey`.
  const request = () =>
    source.value && {
      type: source.value.family.type,
      minDate: inputs().startDate,
      maxDate: inputs().endDate,
      treeKey: source.value.toolTree?.key,
      zubID: zubID.value,
    }
  const read = async (endpoint: string, body: object) =>
    toRows(ensureHolds(await ajax<CountsAnswer>(endpoint).post(body), 'res'))

  // `counted` is part of the request because locations and types of one family can have equal
  // bodies but different endpoints; without it, switching between them would not read anew.
  const load = useStatistic(
    () => source.value && { body: request(), counted: source.value.counted },
    async ({ body = {} }) => {
      // Taken once before the first await, so that both endpoints and the tree belong to one
      // source even if the inputs change meanwhile.
      const from = source.value
      if (!from) return undefined
      const data = await read(countEndpoint(from), body)
      // No list shows those with a certain text, so their bars lead nowhere.
      const dataManual = (await read(manualEndpoint(from), body)).map((row) => ({ ...row, ID: MANUAL }))
      // The rows are handed over after the tree has loaded, since the bars need its nodes. If that
      // load fails, the read fails too.
      await from.tree.load()
      return { data, dataManual }
    },
  )
  const data = computed(() => load.data.value?.data ?? [])
  const dataManual = computed(() => load.data.value?.dataManual ?? [])

  /** A node, `MANUAL`, or null for the root. Other figures leave the member where they are in the tree. */
  const currentTreeLevel = ref<number | null>(null)
  // A node's ID has meaning only in its own tree and zub, so a change of either leads back to the
  // root.
  watch([() => source.value?.tree, zubID], () => (currentTreeLevel.value = null))

  const root = computed(() => source.value?.tree.get(zubID.value) ?? undefined)
  const path = computed(
    () => (currentTreeLevel.value && source.value?.tree.getPath(currentTreeLevel.value)) || [],
  )
  // Falls back to the root when no level is chosen or the chosen one has no path.
  const node = computed(() => path.value.at(-1) ?? root.value)
  const isManual = computed(() => currentTreeLevel.value === MANUAL)
  const isRoot = computed(() => !path.value.length && !isManual.value)

  const manualLabel = computed(() =>
    source.value?.counted === 'location'
      ? t('Manual locations', 'statistic')
      : t('Manual types', 'statistic'),
  )
  const breadCrumbs = computed(() => {
    // The root is dropped from the crumbs while the tree has none to give.
    if (isManual.value) return [root.value, { ID: MANUAL, name: manualLabel.value }].filter(Boolean)
    return path.value.length > 1 ? path.value : []
  })

  /** What was typed in by hand is counted at the root. */
  const typedIn = computed(() => data.value.find(({ ID }) => ID === root.value?.ID))
  const overview = computed((): CountRow[] => {
    // The bar gets a new name but keeps the root's ID, by which `openBar` recognises it.
    const typed = typedIn.value && !path.value.length ? [{ ...typedIn.value, name: manualLabel.value }] : []
    return [...typed, ...(node.value && !isManual.value ? overviewOf(node.value, data.value) : [])]
  })
  const detail = computed(() => {
    // The phone has no tree of a zub that the member is not in. The counts have their names.
    const all = node.value ? countsBelow(node.value, data.value) : data.value
    // The level of typed texts has no tree rows; its bars come from `dataManual` alone.
    const below = isManual.value ? [] : all
    // At the root, the texts themselves stand in for their sum.
    const named = below.filter((row) => row !== typedIn.value)
    // `topOf` does not sort, so tree rows come first and the typed texts after them. Without a
    // `maxEntries` of its own, a chart of 12 rows shows 9 and one bar for the other 3.
    return topOf([...named, ...(path.value.length ? [] : dataManual.value)], inputs().maxEntries)
  })
  const detailChartHeader = computed(() => {
    if (source.value?.counted === 'location') return t('Top locations', 'statistic')
    const label = source.value?.toolTree?.labelPlural
    return label
      ? t('Top %type', 'statistic', { '%type': tKey(label, 'tmTool') })
      : t('Top types', 'statistic')
  })

  const openList = computed(() => listOpener(inputs()))
  function openEntries(ID: number | undefined): void {
    // The bar for the rest and the typed texts all carry `MANUAL`, and no list filter matches
    // them.
    if (!source.value || !ID || ID === MANUAL) return
    openList.value?.({
      [source.value.filterKey]: ID,
      showDone: 1,
      periodStart: inputs().startDate,
      periodEnd: inputs().endDate,
    })
  }

  function openBar(bar: CountRow | undefined): void {
    if (!bar) return
    // The root's ID is tested first, as it marks the bar of typed texts. A child with children of
    // its own is entered, and whatever remains opens its list.
    if (bar.ID === root.value?.ID) currentTreeLevel.value = MANUAL
    else if (node.value?.children.some(({ ID, children }) => ID === bar.ID && children.length))
      goToLvl(bar.ID)
    else openEntries(bar.ID)
  }

  function goToLvl(ID: number): void {
    // The root is stored as null, so that there is one way to say it.
    currentTreeLevel.value = ID === root.value?.ID ? null : ID
  }

  const downloadManual = useAction(async () => {
    const from = source.value
    if (!from) return
    // The default has to match the one in `countSourceOf`, or the export would cover something
    // other than the chart.
    const { type = 'location', startDate: minDate, endDate: maxDate } = inputs()
    const isOfTree = from.counted === 'tree'
    const answer = await ajax(`tmExport/${isOfTree ? 'manualTreesExport' : 'manualTypesExport'}`).post({
      zubID: zubID.value,
      minDate,
      maxDate,
      type,
      treeKey: from.toolTree?.key,
      itemType: from.family.type,
      format: 'xlsx',
    })
    const names: Partial<Record<string, string>> = {
      REPAIR: t('Manual_Repair_export', 'repairs'),
      GUEST: t('Manual_GuestRequest_export', 'guestRequests'),
    }
    // Task tools have no name of their own here and share the general one.
    const name = names[from.family.type] ?? t('Manual_export', 'tasks')
    await saveSpreadsheet(`${name}_${formatDate(new Date(), 'dd.MM.yyyy_HH-mm')}`, answer)
  })

  // Unwraps the refs, so callers read `noData` without `.value`; destructuring the result would
  // lose reactivity.
  return proxyRefs({
    load,
    noData: computed(() => !data.value.length && !dataManual.value.length),
    isRoot,
    isManual,
    node,
    breadCrumbs,
    overview,
    detail,
    detailChartHeader,
    openBar,
    openEntries,
    hasEntries: computed(() => openList.value !== undefined),
    goToLvl,
    downloadManual: downloadManual.run,
    isDownloading: downloadManual.isBusy,
  })
}
