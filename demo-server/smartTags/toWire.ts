/*
 * Turns a stored tag into the answer for one member. The member's rights are worked out first:
 * without the read right, the answer stops at the tag's own data and those rights. With it,
 * articles and assets follow, and toRoom gathers the tasks and housekeeping works for the tag's
 * location.
 */
import type { WireRoom, WireSmartTag } from '@/home/smartTags/tagRecord'
import { statusToWire } from '../assets/model'
import { dayFromToday } from '../clock'
import { articlesOf, currentOf } from '../handbook/store'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { unitIDOfLocation } from '../housekeeping/seed/units'
import { housekeepingOf, mayRead } from '../housekeeping/state'
import { referenceOf } from '../reference/seed'
import { isWithin, pathTo } from '../reference/tree'
import type { Demo } from '../state'
import { visibleTasks } from '../tasks/listing'
import { isClosed, stateOf } from '../tasks/states'
import type { DemoTask } from '../tasks/task'
import { toEntry } from '../tasks/wire'
import { assetsOn, type DemoTag } from './seed'

/**
 * The position is the sort rank. A priority that is not listed would get -1 and come first.
 */
const PRIORITIES = ['max', 'high', 'normal', 'low']

function toRoom(demo: Demo, locationID: number, userID: number): WireRoom {
  const { locations } = referenceOf(demo)
  const path = pathTo(locations, locationID).map(({ ID, name }) => ({ ID, name }))
  // The start of today counts, the start of tomorrow does not, so no deadline falls on two days.
  const isToday = ({ deadline }: DemoTask) => deadline >= dayFromToday(0) && deadline < dayFromToday(1)
  const isDone = (task: DemoTask) => isClosed(stateOf(task))
  // The filter yields a new array, so sorting it leaves the order of the visible tasks alone.
  const here = (kind: string, isWanted: (task: DemoTask) => boolean) =>
    visibleTasks(demo, userID, [kind])
      .filter((task) => isWithin(locations, task.locationID, locationID) && isWanted(task))
      .sort((a, b) => PRIORITIES.indexOf(a.priority) - PRIORITIES.indexOf(b.priority))
      .map((task) => toEntry(demo, task, userID))

  return {
    roomLocation: path.at(-1),
    roomLocationPath: path,
    events: here('TASK', isToday),
    todos: here('TODO', (task) => !isDone(task)),
    repairs: here('REPAIR', (task) => !isDone(task)),
    repairChanges: here('REPAIR', isDone),
    works: housekeepingOf(demo)
      .works.filter(({ day, routine }) => day === dayFromToday(0) && routine.variant !== 'ppm')
      .filter((work) => work.unit.ID === unitIDOfLocation(locationID) && mayRead(demo, userID, work))
      .map(({ ID, routine, workStatus }) => ({
        ID,
        workStatus,
        name: routine.name,
        routineType: routine.type,
      })),
  }
}

/**
 * A tag with zubID 0 matches all of the member's zubs, so the edit right in one of them is enough.
 * For a tag of zub 3, a member of 1 and 2 is left with an empty list and may neither read nor
 * edit.
 */
export function rightsOnTag(demo: Demo, { zubID }: DemoTag, userID: number) {
  const member = memberOf(demo, userID)
  const zubIDs = zubIDsOf(member).filter((own) => !zubID || own === zubID)
  return { read: zubIDs.length > 0, edit: zubIDs.some((own) => hasRight(member, own, 'tag', 'edit')) }
}

export function tagToWire(demo: Demo, tag: DemoTag, userID: number): WireSmartTag {
  const { ID, zubID, code, type, locationID, articleIDs } = tag
  // When read is false, the spread below adds nothing, so those keys are absent rather than empty.
  const currentUserRights = rightsOnTag(demo, tag, userID)
  return {
    ID,
    code,
    typeName: type,
    zubID: zubID || null,
    isInitiated: zubID > 0,
    currentUserRights,
    ...(currentUserRights.read && {
      articleCount: articleIDs.length,
      articles: articlesOf(demo)
        .filter((article) => articleIDs.includes(article.ID))
        .map((article) => ({ ID: article.ID, title: currentOf(article).title })),
      assets: assetsOn(demo, code).map(({ ID, name, locationID, status }) => ({
        ID,
        name,
        locationID,
        ...statusToWire(status),
      })),
      location: locationID ? toRoom(demo, locationID, userID) : null,
    }),
  }
}
