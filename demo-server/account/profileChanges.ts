/*
 * Carries the fields of a profile form over to a member object, in place. applyPersonal and
 * applyMemberships write straight into the member, while readAbsence only reads and leaves storing
 * to its caller. Days come as text with day, month and year between dots and go through dayOf,
 * which ends the request on any other form.
 */
import type { WireAbsence } from '@/core/reference/absenceInfo'
import type { Fields } from '../fields'
import { hotelOf } from '../hotel/hotel'
import type { DemoMember } from '../hotel/members'
import { languages } from '../hotel/routes'
import { badRequest } from '../refusals'
import type { Demo } from '../state'
import { bindPicture } from './picture'

/**
 * Gives the parts in the order in which Date takes them, with the month counted from 0, so 03
 * becomes 2. Empty text means that no day was given.
 */
function dayOf(text: string): [year: number, month: number, day: number] | undefined {
  if (!text) return undefined
  const [, day, month, year] = /^(\d\d)\.(\d\d)\.(\d{4})$/.exec(text) ?? badRequest(`${text} is no day`)
  return [Number(year), Number(month) - 1, Number(day)]
}

/**
 * Midnight UTC in seconds, so the day does not shift with the server's time zone.
 */
function utcDay(text: string): number | null {
  const day = dayOf(text)
  return day ? Date.UTC(...day) / 1000 : null
}

export function readAbsence(body: Fields): WireAbsence | undefined {
  // Both days are needed; with one of them empty there is no absence. They become local midnight
  // below, unlike in utcDay.
  const [start, end] = [dayOf(body.text('absenceStart')), dayOf(body.text('absenceEnd'))]
  if (!start || !end) return undefined
  return {
    startTime: new Date(...start).getTime() / 1000,
    endTime: new Date(...end).getTime() / 1000,
    standInList: body.list('standInList').map((entry) => {
      // An entry such as group_12 becomes type group with standInID 12; any other prefix counts as
      // projectUser.
      const [type, ID] = String(entry).split('_')
      return { type: type === 'group' ? 'group' : 'projectUser', standInID: Number(ID) }
    }),
  }
}

/** What members may change about themselves. */
export function applyPersonal(demo: Demo, member: DemoMember, body: Fields): void {
  const { record } = member
  for (const name of [
    'givenName',
    'surName',
    'gender',
    'chosenGender',
    'position',
    'department',
    'telefon',
  ] as const)
    record[name] = body.text(name)
  for (const name of ['titlePrefix', 'titleSuffix', 'personnelNumber', 'startingPage'] as const)
    record[name] = body.text(name, '')
  for (const name of ['hideEmail', 'hideTitles', 'forceDateForTimeago'] as const)
    record[name] = body.flag(name)
  record.name = `${body.text('givenName')} ${body.text('surName')}`
  record.birthDate = utcDay(body.text('birthDate'))
  record.startDate = utcDay(body.text('startDate'))
  record.language = languages[body.text('language')]?.ID ?? ''
  record.autoLogout = body.text('autoLogout', '-1')
  // With N/A in the form, the stored address stays as it is.
  if (body.text('email') !== 'N/A') record.email = body.text('email')
  bindPicture(demo, member, body.text('ticket', ''))
  // Each membership is set anew, so a zub that the form does not tick hides the picture.
  for (const membership of member.memberships)
    membership.hidesImage = !body.record('showUserImage').flag(String(membership.zubID))
}

/** What only an administrator of the zub may change. */
export function applyMemberships(demo: Demo, member: DemoMember, zubID: number, body: Fields): void {
  const ordinary = hotelOf(demo).groups.filter((group) => group.zubID === zubID && group.isPublic !== 0)
  // The form's groups replace the ordinary ones of this zub, and all others stay. With 3 as an
  // ordinary group here and 8 from elsewhere, a form that sends 4 leaves 8 and 4.
  const groupIDs = new Set([
    ...member.groupIDs.filter((ID) => !ordinary.some((group) => group.ID === ID)),
    ...body.numbers('groups'),
  ])

  for (const otherID of Object.keys(body.record('connect').raw)) {
    const changes = body.record('connect').record(otherID)
    for (const ID of changes.numbers('addedGroups')) groupIDs.add(ID)
    // Removal comes second, so an ID in both lists ends up removed.
    for (const ID of changes.numbers('removedGroups')) groupIDs.delete(ID)
    const isListed = member.memberships.some((membership) => membership.zubID === Number(otherID))
    // Groups in a zub where the member is not listed yet bring a membership with them.
    if (!isListed && changes.numbers('groups').length)
      member.memberships.push({ zubID: Number(otherID), isActivated: 1 })
  }
  member.groupIDs = [...groupIDs]

  const here = member.memberships.find((membership) => membership.zubID === zubID)
  if (here && body.has('isExternal')) {
    here.states = ['external', ...body.list('isExternal').map(String)]
    member.record.role = 'external'
  }
}
