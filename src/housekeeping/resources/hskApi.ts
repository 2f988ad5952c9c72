/*
 * Gives access to a zub's routines, abilities, units, sections and user credits. Each kind has a
 * handler that sends the request, checks that the answer holds the expected field and converts the
 * records, and `hskApi` wraps these handlers in functions with plain arguments. The credits are
 * the exception: they are neither cached nor converted.
 */
import { toRoutine, type WireRoutine } from '@/common/housekeeping/setup/setupState'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { resourceHandlerFactory } from '@/core/resources/resourceHandlerFactory'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'
import { toWorkUnit, type WireWorkUnit } from '../works/workWire'

type OfZub = Record<'zubID', number>

interface WireNamed {
  ID: WireNumber
  name: string
}

/** By member ID. */
type UserCredits = Partial<Record<'creditsCapacity' | 'creditsAssigned', Record<string, WireNumber>>>

const post = <Answer>(path: string, body: object) => ajax<Answer>(path).post(body)
/**
 * The converted ID has to follow the spread, or the wire value would overwrite it.
 */
const toNamed = (wire: WireNamed) => ({ ...wire, ID: toNumber(wire.ID) })

/**
 * Both parameters are listed, because a zub's routines for one variant are a different answer from
 * those without a variant.
 */
const hskRoutines = resourceHandlerFactory(
  async (params: OfZub & { basicSettingsType?: BasicSettingsType }) => {
    const answer = await post<{ routines?: WireRoutine[] }>('housekeeping/routines.json', params)
    return readEach(ensureHolds(answer, 'routines').routines, toRoutine)
  },
  ['zubID', 'basicSettingsType'],
)

const hskAbilities = resourceHandlerFactory(
  async (params: OfZub) => {
    const answer = await post<{ abilities?: WireNamed[] }>('housekeeping/abilities.json', params)
    return readEach(ensureHolds(answer, 'abilities').abilities, toNamed)
  },
  ['zubID'],
)

const hskWorkUnits = resourceHandlerFactory(
  async (params: OfZub) => {
    // The units are read by GET with the zub in the query, while the other data here is asked for
    // by POST with the zub in the body.
    const answer = await ajax<{ workUnits?: WireWorkUnit[] }>('work-units', { params }).get()
    return readEach(ensureHolds(answer, 'workUnits').workUnits, toWorkUnit)
  },
  ['zubID'],
)

const hskWorkSections = resourceHandlerFactory(
  async (params: OfZub) => {
    const answer = await post<{ workSections?: WireNamed[] }>('housekeeping/workSections.json', params)
    return readEach(ensureHolds(answer, 'workSections').workSections, toNamed)
  },
  ['zubID'],
)

/**
 * Credits depend on the day and the routine as well as on the zub, so all three are listed.
 */
const hskCurrentCredits = resourceHandlerFactory(
  async (params: OfZub & { day: string; routineID: number }) => {
    const answer = await post<{ result?: UserCredits }>('housekeeping/work/userCredits.json', params)
    // Without a result this is an empty object, and either map may be missing, so callers must
    // expect undefined for both. The numbers are still in wire form and need `toNumber` before any
    // arithmetic.
    return ensureHolds(answer, 'result').result ?? {}
  },
  ['zubID', 'day', 'routineID'],
  { noCache: true },
)

/** A zub's housekeeping reference data, read once per run of the app. `refresh()` on a result reads it again. */
export const hskApi = {
  getRoutines: (zubID: number, basicSettingsType?: BasicSettingsType) =>
    hskRoutines.get({ zubID, basicSettingsType }),
  // Asks with the same parameters as `getRoutines` without a variant and picks the group
  // afterwards, so the group is not part of the request. An unknown group gives an empty list.
  getRoutinesByGroup: (zubID: number, group: string) =>
    hskRoutines.get({ zubID }).filter((routine) => routine.group === group),
  getAbilities: (zubID: number) => hskAbilities.get({ zubID }),
  getWorkUnits: (zubID: number) => hskWorkUnits.get({ zubID }),
  getWorkSections: (zubID: number) => hskWorkSections.get({ zubID }),
  /** Never cached. `day` is "DD.MM.YYYY". */
  getUsersWithCredits: (zubID: number, day: string, routineID: number) =>
    hskCurrentCredits.get({ zubID, day, routineID }),
}
