/*
 * Checks how read functions from across the app treat an answer that is not what they asked for.
 * Each table row pairs a name with a call, and the shared test body points fakeServer at one
 * answer after another and calls the read anew. The reads of the first table have to throw on an
 * empty object, while those of the second take it as an empty list. The last test follows a picker
 * from a refused load through a retry.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { getPpmWork, getRepairs } from '@/assets/detail/assetHistory'
import { importApi } from '@/assets/import/importApi'
import { measurementApi } from '@/assets/measurements/measurementApi'
import { smartTagApi } from '@/assets/tags/smartTagApi'
import { assetTypeCustomFieldsApi } from '@/assets/types/assetTypesApi'
import { customFieldsApi } from '@/assets/types/customFieldsApi'
import { announcementsApi } from '@/common/announcements/announcementsApi'
import { moderationApi } from '@/common/moderation/moderationApi'
import { useCandidates } from '@/common/pickers/autocomplete/useCandidates'
import { initUsers } from '@/common/pickers/recipients/memberCache'
import { fetchTemplates } from '@/common/templates/templatesApi'
import { fakeServer } from '@/core/http/fakeServer'
import { getLabels } from '@/housekeeping/labels/labelsApi'
import { getAllWorkTimes } from '@/housekeeping/overview/overviewApi'
import { hskApi } from '@/housekeeping/resources/hskApi'
import { dataTypeApi, repairApi } from '@/tasks/fields/dataTypes/dataTypeApi'
import { tasksApi } from '@/tasks/item/tasksApi'

const DAY = 1_700_000_000
const bounds = { minDate: null, maxDate: null }
const page = { templateCategoryID: null, search: '', count: 20, first: 0, orderBy: 'titleAsc' } as const

// The read is wrapped in a function so that nothing is requested before fakeServer is set, and so
// that it can run three times. Where a call gives an object, as getRoutines does, the row hands on
// its result promise.
it.each<[string, () => Promise<unknown>]>([
  ['whether an item is announced', () => announcementsApi.isAnnounced({ ID: 1, zubID: 1 })],
  ['announcement backgrounds', () => announcementsApi.backgrounds()],
  ['the members for pickers', () => initUsers([1])],
  ['templates', () => fetchTemplates('news', 1, page)],
  ['the work on an asset', () => getPpmWork(1, bounds)],
  ['the repairs of an asset', () => getRepairs(1, bounds)],
  ['import rows', () => importApi.importAssets({ zubID: 1, assetTypeOption: 'multiple-types' }, 'ticket')],
  ['import columns', () => importApi.allCustomFieldsColumns(1)],
  ['measurements', () => measurementApi.getMeasurements(1, { periodStart: null, periodEnd: null })],
  ['smart tags', () => smartTagApi.listSmartTags({ ID: 1, zubID: 1 })],
  ['the attribute library', () => customFieldsApi.getCustomFields('asset', 1)],
  ['the attributes of a type', () => assetTypeCustomFieldsApi.getAssetTypeCustomFields(1)],
  ['labels', () => getLabels({ zubID: 1, basicSettingsType: 'ppm' })],
  ['work times', () => getAllWorkTimes(DAY, 1, [7])],
  ['routines', () => hskApi.getRoutines(1).result],
  ['credits', () => hskApi.getUsersWithCredits(1, '14.11.2023', 1).result],
  ['data types', () => dataTypeApi.listDataTypes('asset')],
  ['custom fields', () => dataTypeApi.listCustomFields('asset')],
  ['one data type', () => repairApi.dataTypeInfo(1)],
  ['stored field values', () => repairApi.listCustomFieldValues({ zubID: 1, customFieldPoolID: 1 })],
  ['the actions of a row', () => tasksApi.listingDetails({ taskID: 1, dayID: 1 }, 'actions', null)],
])(
  'reading %s fails on a foreign answer or a refusal, but not on a success without a list',
  async (_, read) => {
    // An object without a success flag counts as foreign, and its message differs from that of a
    // refusal, so the two failures can be told apart.
    fakeServer(() => ({}))
    await expect(read()).rejects.toThrow('The answer holds no')
    fakeServer(() => ({ success: false }))
    await expect(read()).rejects.toThrow('refused')
    // Leaves open what stands in for the missing list; only undefined or a rejection fails here.
    fakeServer(() => ({ success: true }))
    await expect(read()).resolves.toBeDefined()
  },
)

it.each<[string, () => Promise<unknown>]>([
  ['announcements', () => announcementsApi.list(7)],
  ['blocked members', () => moderationApi.list()],
])('takes a bare answer for no %s', async (_, read) => {
  fakeServer(() => ({}))
  expect(await read()).toEqual([])
})

it.each(['users', 'groups'])(
  'a picker whose %s are refused has failed until a retry brings them',
  async (kind) => {
    fakeServer(() => ({ success: false }))
    // The picker is set up outside a component, so this scope owns its effects and scope.stop()
    // ends them.
    const scope = effectScope()
    const picker = scope.run(() => useCandidates(() => ({ [kind]: 'candidates.json' })))
    // The failure has to be seen before the server changes its answer, or the reload below would
    // not start from a failed state.
    await vi.waitFor(() => expect(picker?.load.failure.value).toBeDefined())

    fakeServer(() => ({ [kind]: [{ ID: '3', name: 'Ben', isPublic: '1' }] }))
    await picker?.load.reload()
    // toMatchObject also compares the length of an array, so exactly one candidate is expected,
    // though it may carry further fields.
    expect(picker?.candidates.value).toMatchObject([{ name: 'Ben' }])
    scope.stop()
  },
)
