/*
 * Keeps the boards of a demo, one for each member and board type, as columns of modules with their
 * settings. A board comes into being on its first read: boardOf finds none, builds the default
 * one, stores it and returns the stored one from then on. The module IDs drawn at that moment are
 * what boardWith and moduleIn later search for. Containers and modules draw their IDs from one
 * counter in the demo's state.
 */
import type { ModuleSettings } from '@/analytics/dashboard/board/boardApi'
import { refuse } from '../refusals'
import { defineState, type Demo } from '../state'

export interface DemoModule {
  ID: number
  settings: ModuleSettings
}

export interface DemoBoard {
  containerID: number
  columns: DemoModule[][]
}

const month = { range: '30', includeDoneInTimespan: true }

const statistic = (type: string, options: Record<string, unknown>, autoHeight = false): ModuleSettings => ({
  moduleType: 'statistics',
  config: { type, options, autoHeight },
  columnOptions: [],
})

/**
 * The given config is spread last, so it wins over the defaults: a caller that passes its own sort
 * replaces 'createTimeDesc' and keeps the rest.
 */
const list = (config: Record<string, unknown>): ModuleSettings => ({
  moduleType: 'list',
  config: {
    title: '',
    filter: 'all',
    autoHeight: true,
    titleType: 'newest',
    sort: 'createTimeDesc',
    ...config,
  },
  columnOptions: [['location'], ['category'], ['state']],
})

/** How the house is doing, before anybody has personalized it. */
const phoneModules = (): ModuleSettings[] => [
  statistic('tm-states-statistic-module', { tmType: 'REPAIR', range: '30' }),
  statistic('housekeeping-work-statistic-module', { type: 'workUnit', splitOccupiedVacant: false }),
  statistic('create-done-statistic-module', { tmType: 'REPAIR', ...month, groupBy: 'auto' }),
  statistic('create-done-statistic-module', { tmType: 'GUEST', ...month }),
  statistic('type-count-statistic-module', {
    tmType: 'REPAIR',
    type: 'type',
    range: '30',
    diagramType: 'bar',
    showLabels: true,
  }),
  list({ type: 'repair', showDone: 1 }),
]

/** Besides its board, the home screen stores its own parts as modules. */
const homeColumns = (): ModuleSettings[][] => [
  [
    { moduleType: 'home', config: {}, columnOptions: [] },
    statistic('create-done-statistic-module', { tmType: 'GUEST', ...month, groupBy: 'auto' }),
  ],
  [
    { moduleType: 'activityStream', config: {}, columnOptions: [] },
    { moduleType: 'tippUpdate', config: { type: 'updates' }, columnOptions: [] },
  ],
  [statistic('priority-count-statistic-module', { tmType: 'REPAIR', ...month })],
]

const stateOf = defineState(() => ({ boards: new Map<string, DemoBoard>(), lastID: 100 }))

export const nextModuleID = (demo: Demo): number => ++stateOf(demo).lastID

/**
 * The container draws its ID before the modules do: in fresh state the phone board gets 101 and
 * its six modules 102 to 107. Settings are cloned deeply, so that changing a module later leaves
 * the caller's objects as they were.
 */
export function toBoard(demo: Demo, columns: ModuleSettings[][]): DemoBoard {
  return {
    containerID: nextModuleID(demo),
    columns: columns.map((column) =>
      column.map((settings) => ({ ID: nextModuleID(demo), settings: structuredClone(settings) })),
    ),
  }
}

export function setBoard(demo: Demo, userID: number, boardType: string, board: DemoBoard): void {
  stateOf(demo).boards.set(`${userID} ${boardType}`, board)
}

export const defaultBoard = (demo: Demo, boardType: string): DemoBoard =>
  toBoard(demo, boardType ? [phoneModules()] : homeColumns())

/** A member's own board of that type. */
export function boardOf(demo: Demo, userID: number, boardType: string): DemoBoard {
  const known = stateOf(demo).boards.get(`${userID} ${boardType}`)
  const board = known ?? defaultBoard(demo, boardType)
  // Without this, each read would draw new IDs, and boardWith could not find a module that the
  // member has just been shown.
  if (!known) setBoard(demo, userID, boardType, board)
  return board
}

/** The member's board that holds the module. */
export function boardWith(demo: Demo, userID: number, moduleID: number): DemoBoard {
  // The space belongs to the prefix: without it, member 1 would also match the boards of member
  // 12. Only stored boards are searched, so the modules of a default board count once boardOf has
  // stored it.
  const own = [...stateOf(demo).boards].filter(([key]) => key.startsWith(`${userID} `))
  const found = own.find(([, { columns }]) => columns.flat().some(({ ID }) => ID === moduleID))
  return found?.[1] ?? refuse('module not found')
}

export const moduleIn = ({ columns }: DemoBoard, moduleID: number): DemoModule =>
  columns.flat().find(({ ID }) => ID === moduleID) ?? refuse('module not found')
