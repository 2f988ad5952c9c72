import { GROUP, ZUB } from './ids'

export interface DemoGroup {
  ID: number
  zubID: number
  name: string
  /** 0 for a system group, 1 for an ordinary one, 2 for a deleted one. */
  isPublic: 0 | 1 | 2
  color: string
}

/** Each department is a group in the city hotel and in the resort. */
const departments = {
  Management: { color: '#6b3fc0', groups: [GROUP.management, GROUP.resortManagement] },
  'Front Office': { color: '#1a5fb4', groups: [GROUP.frontOffice, GROUP.resortFrontOffice] },
  Housekeeping: { color: '#15803d', groups: [GROUP.housekeeping, GROUP.resortHousekeeping] },
  Maintenance: { color: '#c2570c', groups: [GROUP.maintenance, GROUP.resortMaintenance] },
  Kitchen: { color: '#bd2424', groups: [GROUP.kitchen, GROUP.resortKitchen] },
  Service: { color: '#a16207', groups: [GROUP.service, GROUP.resortService] },
  Spa: { color: '#0e7490', groups: [undefined, GROUP.resortSpa] },
  Contractors: { color: '#596172', groups: [GROUP.contractors, undefined] },
}

export type Department = keyof typeof departments

export function departmentGroup(department: Department, zubID: number): number | undefined {
  return departments[department].groups[zubID - 1]
}

export function seedGroups(): DemoGroup[] {
  const system = { isPublic: 0, color: '#232833' } as const
  return [
    { ...system, ID: GROUP.admin, zubID: ZUB.city, name: 'Admin' },
    { ...system, ID: GROUP.mainAdmin, zubID: ZUB.city, name: 'MainAdmin' },
    { ...system, ID: GROUP.resortAdmin, zubID: ZUB.resort, name: 'Admin' },
    { ...system, ID: GROUP.resortMainAdmin, zubID: ZUB.resort, name: 'MainAdmin' },
    { ID: GROUP.nightAudit, zubID: ZUB.city, name: 'Night Audit', isPublic: 1, color: '#3730a3' },
    { ID: GROUP.deleted, zubID: ZUB.city, name: 'Rooftop Bar', isPublic: 2, color: '#be185d' },
    ...Object.entries(departments).flatMap(([name, { color, groups }]) =>
      groups.flatMap((ID, index): DemoGroup[] =>
        ID ? [{ ID, zubID: index + 1, name, isPublic: 1, color }] : [],
      ),
    ),
  ]
}
