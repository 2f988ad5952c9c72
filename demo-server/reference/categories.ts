/*
 * Seeds two sets of category trees: the handbook's, with one tree per hotel and one for the guide,
 * and the template categories, with a city and a resort tree for each kind. Both are put together
 * with `node` and `branch`, so a leaf's ID is its parent's plus its position. The forests hold
 * IDs, names and permission fields; `toWire` adds levels and bounds when they are sent.
 */
import type { WireHandbookFields } from '@/core/reference/handbookCategories'
import type { TemplateCategoryKind } from '@/core/reference/templateCategories'
import { GROUP, HELP_ZUB, ZUB } from '../hotel/ids'
import { branch, node, type DemoForest } from './tree'

/**
 * Steps of ten leave room for the leaves that `branch` numbers: front office is 6020, so its three
 * leaves become 6021 to 6023. A tenth leaf would take the ID of the next category.
 */
export const HANDBOOK_CATEGORY = {
  cityRoot: 6000,
  welcome: 6010,
  frontOffice: 6020,
  housekeeping: 6030,
  maintenance: 6040,
  safety: 6050,
  management: 6060,
  kitchen: 6070,
  resortRoot: 6500,
  resortWelcome: 6510,
  resortSpa: 6520,
  helpRoot: 6900,
} as const

export function seedHandbookCategories(): DemoForest<WireHandbookFields> {
  // This one object serves as approval, read and edit permission below, so changing it in place
  // would change all three.
  const management = { user: [], groups: [GROUP.management] }
  const city = node<WireHandbookFields>(HANDBOOK_CATEGORY.cityRoot, 'Hotel Lindenkai', [
    node(HANDBOOK_CATEGORY.welcome, 'Welcome to the team'),
    branch(HANDBOOK_CATEGORY.frontOffice, 'Front office', [
      'Check-in and check-out',
      'Reservations',
      'Night audit',
    ]),
    branch(HANDBOOK_CATEGORY.housekeeping, 'Housekeeping', ['Room standards', 'Cleaning agents']),
    branch(HANDBOOK_CATEGORY.kitchen, 'Kitchen and service', ['Breakfast', 'Bar']),
    node(HANDBOOK_CATEGORY.maintenance, 'Maintenance'),
    branch<WireHandbookFields>(HANDBOOK_CATEGORY.safety, 'Safety', ['Fire', 'First aid'], {
      approvalPermission: management,
      approveCount: 1,
    }),
    node(HANDBOOK_CATEGORY.management, 'Management', [], {
      readPermission: management,
      editPermission: management,
    }),
  ])
  const resort = node(HANDBOOK_CATEGORY.resortRoot, 'Silberbucht Resort', [
    node(HANDBOOK_CATEGORY.resortWelcome, 'Welcome to the team'),
    branch(HANDBOOK_CATEGORY.resortSpa, 'Spa and pools', ['Treatments', 'Water quality']),
  ])
  // The guide has a key of its own, which lets the handbook route add it for members of either
  // hotel.
  return new Map([
    [ZUB.city, city],
    [ZUB.resort, resort],
    [HELP_ZUB, branch(HANDBOOK_CATEGORY.helpRoot, 'Morvaine guide', ['First steps'])],
  ])
}

/** Each kind's root in the city hotel and its categories, whose IDs follow the root's. The resort's lie 500 higher. */
export const TEMPLATE_CATEGORIES: Record<TemplateCategoryKind, [rootID: number, names: string[]]> = {
  handover: [7000, ['Front office', 'Housekeeping', 'Kitchen']],
  news: [7010, ['Announcements', 'Events', 'Management only']],
  idea: [7020, ['Guest experience', 'Sustainability']],
  article: [7030, ['Procedures', 'Recipes']],
  task: [7040, ['Daily routines', 'Onboarding']],
  walk: [7050, ['Night rounds', 'Fire safety']],
  inspection: [7060, ['Rooms', 'Public areas']],
  calendar: [7070, ['Meetings', 'Training']],
}

/** The news category that only the management may use. */
export const MANAGEMENT_TEMPLATE_CATEGORY = 7013

/**
 * The resort gets only the first two names of each kind. News has 7011 to 7013 in the city but
 * 7511 and 7512 in the resort, so "Management only" exists in the city alone.
 */
export function seedTemplateCategories(): Map<string, DemoForest> {
  return new Map(
    Object.entries(TEMPLATE_CATEGORIES).map(([kind, [rootID, names]]) => [
      kind,
      new Map([
        [ZUB.city, branch(rootID, 'Hotel Lindenkai', names)],
        [ZUB.resort, branch(rootID + 500, 'Silberbucht Resort', names.slice(0, 2))],
      ]),
    ]),
  )
}
