/*
 * Creates the housekeeping state of a demo from the seeds and answers who may do what with a work.
 * The permission checks build on each other: what is theirs to do they may change, and what they
 * may change they may read. Each step adds further rights, and reading also opens to members
 * mentioned in a comment.
 */
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { mentionedIn } from '../comments/mentions'
import { commentsOf } from '../comments/store'
import type { Fields } from '../fields'
import { hasRight, memberOf } from '../hotel/hotel'
import { ZUB } from '../hotel/ids'
import { refuse } from '../refusals'
import { defineState, type Demo } from '../state'
import type { DemoWork, Housekeeping } from './model'
import { seedLabels, seedRoutines, seedSettings } from './seed/setup'
import { seedUnits } from './seed/units'
import { seedWorks } from './seed/works'

export const housekeepingOf = defineState((demo): Housekeeping => {
  const zubIDs = Object.values(ZUB)
  const state = {
    routines: zubIDs.flatMap(seedRoutines),
    labels: zubIDs.flatMap(seedLabels),
    settings: seedSettings(),
    ...seedUnits(),
    works: [],
    workTimes: [],
  }
  // Has to come last, as it looks up the routines and units and fills the two empty lists in
  // place. It is given the state directly, because this function has not returned it yet.
  seedWorks(demo, state)
  return state
})

/**
 * An unknown ID ends in a refusal, so callers need not deal with undefined.
 */
export function workOf(demo: Demo, workID: number): DemoWork {
  return housekeepingOf(demo).works.find(({ ID }) => ID === workID) ?? refuse('work not found')
}

/**
 * Anything other than 'ppm', a missing field included, counts as housekeeping.
 */
export function variantIn(fields: Fields, name: string): BasicSettingsType {
  return fields.text(name, '') === 'ppm' ? 'ppm' : 'housekeeping'
}

/** Whether the member has one of these rights where the work is. */
export function mayOnWork(demo: Demo, userID: number, work: DemoWork, ...actions: string[]): boolean {
  // The right has to hold for the zub and the variant of the work's routine. One of the actions is
  // enough; with none given the answer is false.
  const member = memberOf(demo, userID)
  return actions.some((action) => hasRight(member, work.routine.zubID, work.routine.variant, action))
}

/** Their own work and that of nobody; inspections are for those who manage. */
export function isTheirsToDo(demo: Demo, userID: number, work: DemoWork): boolean {
  // Once assigned, a work is theirs only if the IDs match, whatever their rights. Those who manage
  // can still change it through mayChange.
  if (work.userID) return work.userID === userID
  return mayOnWork(demo, userID, work, work.routine.type === 'inspection' ? 'manage' : 'read')
}

/**
 * Adds to their own work that of others, for members who manage or administrate.
 */
export function mayChange(demo: Demo, userID: number, work: DemoWork): boolean {
  return isTheirsToDo(demo, userID, work) || mayOnWork(demo, userID, work, 'manage', 'administrate')
}

/** Anybody in the zub can be mentioned in a comment, and then reads what it is about. */
const isMentioned = (demo: Demo, userID: number, { ID }: DemoWork): boolean =>
  commentsOf(demo, `work:${ID}`).some(({ text }) => mentionedIn(demo, text).includes(userID))

/**
 * A mention opens the work for reading but not for changing. The comments are searched last, and
 * only when no right has already settled it.
 */
export function mayRead(demo: Demo, userID: number, work: DemoWork): boolean {
  const isReader = mayChange(demo, userID, work) || mayOnWork(demo, userID, work, 'readOther')
  return isReader || isMentioned(demo, userID, work)
}
