/** Actions by area. */
export type Grants = Record<string, string[]>

const create = ['read', 'createSelf', 'createOther']
const work = ['read', 'readOther', 'manage', 'administrate', 'report', 'statistic']

const everybody: Grants = {
  profile: ['editSelf'],
  news: ['read'],
  tasks: ['read', 'createSelf'],
  repair: create,
  guest: ['read'],
  chat: ['accessChat', 'createChat'],
  idea: ['read', 'write'],
  handover: ['read', 'write'],
  moment: ['read', 'write'],
  handbook: ['read'],
  asset: ['read'],
  housekeeping: ['readOther'],
  ppm: ['readOther'],
}

const staff: Grants = {
  ...everybody,
  task: ['public'],
  chat: ['accessChat', 'createChat', 'createChatGroup'],
  tasks: create,
  guest: create,
  glitch: ['read', 'write'],
}

const lead: Grants = {
  ...staff,
  tasks: [...create, 'checklistExport'],
  repair: [...create, 'private'],
  walkthrough: ['read', 'write'],
  inspection: ['read', 'write'],
  news: ['read', 'write'],
  idea: ['read', 'write', 'state'],
  tmTemplate: ['read', 'write'],
  tag: ['edit'],
  calendar: ['createSelf'],
  handbook: ['read', 'write'],
}

const manager: Grants = {
  ...lead,
  profile: ['editSelf', 'edit'],
  tasks: [...create, 'editCategoryTree', 'checklistExport', 'report', 'statistic'],
  repair: [...create, 'private', 'editCategoryTree', 'report', 'statistic'],
  guest: [...create, 'private', 'editCategoryTree', 'report', 'statistic'],
  glitch: ['read', 'write', 'private', 'editCategoryTree', 'statistic'],
  tmTool1: ['report'],
  tmTemplate: ['read', 'write', 'editCategoryTree'],
  roomLocation: ['administrate'],
  housekeeping: work,
  ppm: work,
  minibar: ['read', 'use'],
  asset: ['read', 'write', 'edit', 'delete', 'administrate', 'report'],
  news: ['read', 'write', 'private', 'prepare'],
  idea: ['read', 'write', 'private', 'state', 'report'],
  handover: ['read', 'write', 'private', 'prepare'],
  newsTemplate: ['read', 'write'],
  ideaTemplate: ['read', 'write'],
  handoverTemplate: ['read', 'write'],
  ideaCategory: ['write'],
  handbook: ['read', 'write', 'category', 'administrate'],
  articleTemplate: ['read', 'write'],
  announcement: ['edit'],
  calendar: ['create', 'createSelf', 'createOther'],
  calendarTemplate: ['read', 'write'],
  tipp: ['update'],
  dashboard: ['edit', 'editPreset'],
  analytics: ['read'],
}

export const grantsByRole = {
  manager,
  staff,
  reception: { ...staff, minibar: ['read'], tmTemplate: ['read', 'write'] },
  attendant: { ...everybody, housekeeping: ['read'], minibar: ['use'] },
  supervisor: { ...lead, housekeeping: ['read', 'readOther', 'manage'], minibar: ['read', 'use'] },
  technician: {
    ...staff,
    walkthrough: ['read', 'write'],
    calendar: ['createSelf'],
    ppm: ['read'],
    asset: ['read', 'write', 'edit'],
  },
  dispatcher: {
    ...lead,
    ppm: ['read', 'readOther', 'manage'],
    asset: ['read', 'write', 'edit', 'administrate'],
  },
  outside: { profile: ['editSelf'], repair: ['read', 'createSelf'], asset: ['read'], ppm: ['readOther'] },
} satisfies Record<string, Grants>

export type Role = keyof typeof grantsByRole

/** One zub's part of the rights table. */
export function toRightsTable(grants: Grants): Record<string, Record<string, true>> {
  const granted = (actions: string[]) => Object.fromEntries(actions.map((action) => [action, true] as const))
  return Object.fromEntries(Object.entries(grants).map(([area, actions]) => [area, granted(actions)]))
}
