/*
 * Checks the status filter against rows built from wire data: each wording has to be on offer and
 * to find just the row that reads so. It also checks that the filter makes do with a set-up
 * already read.
 */
import { expect, test } from 'vitest'
import { computed, ref } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { fakeServer } from '@/core/http/fakeServer'
import { isRecord } from '@/lib/wire'
import { toWorkGroup, type WireWorkGroup } from '../works/workWire'
import { useStatusFilter } from './useStatusFilter'
import { LIST_VARIANTS } from './variants'

/**
 * `followUpID` of the cleaning is this ID, which links the two routines.
 */
const INSPECTION = { ID: 2, type: 'inspection', name: 'Inspection', enabled: 1 }
const CLEANING = { ID: 1, type: 'housekeeping', name: 'Cleaning', enabled: 1, followUpID: 2 }

/**
 * `workStatus` has no default, so each row must name it. Zub 1 is the one whose set-up is read
 * below.
 */
const workOf = (wire: Pick<WireWorkGroup, 'workStatus'> & Partial<WireWorkGroup>) =>
  toWorkGroup({ zubID: 1, date: '', routineType: 'inspection', workUnit: { type: 'location' }, ...wire })

/**
 * The keys are the expected wordings. Status alone doesn't decide them: 'open' reads "Open", but
 * "Cleaning done" with a previous work.
 */
const works = {
  Open: workOf({ workStatus: 'open' }),
  'Cleaning done': workOf({ workStatus: 'open', previousWorkID: 9 }),
  Waiting: workOf({ workStatus: 'waiting' }),
  'Waiting for cleaning': workOf({ workStatus: 'waiting', previousWorkID: 9 }),
  'Waiting for checkout': workOf({ workStatus: 'waiting', routineType: 'housekeeping' }),
}

test('each wording can be chosen, and finds its rows alone, by the set-ups that the rows have had read', async () => {
  const asked = fakeServer(({ body }) => ({
    success: true,
    oneTimeSetupSteps: [],
    dailySetupSteps: [],
    routines: isRecord(body) && body.zubID === 1 ? [INSPECTION, CLEANING] : [],
  }))
  // Has to come before the filter is used, which takes only set-ups already known. Zub 2 is on
  // show too but never read, so it adds no options.
  await qvFinishSetup.read({ zubID: 1 })
  const status = ref('')
  const params = computed(() => ({ status: status.value }))
  const filter = useStatusFilter({ type: 'housekeeping', params }, LIST_VARIANTS.housekeeping, () => [1, 2])
  const found = Object.keys(works).map((words) => {
    // A wording that isn't on offer gives '', which chooses nothing. The filter then finds all
    // five rows, and the comparison below fails.
    status.value = filter.field.options.find(({ label }) => label === words)?.value ?? ''
    return Object.entries(works).flatMap(([said, work]) => (filter.finds(work) ? said : []))
  })
  expect(found).toEqual(Object.keys(works).map((words) => [words]))
  // One request, the one made above: neither the options nor the search asked for more.
  expect(asked).toHaveLength(1)
})
