/*
 * Holds what differs between the kinds of item that the form handles, such as their trees, titles
 * and rights. `kindOf` looks in the fixed table first, then builds an entry from a tool's record,
 * and otherwise takes that of a task. Built-in titles are only marked for translation, so whoever
 * shows them has to translate them.
 */
import { areaLocks } from '@/core/members/role/areaLocks'
import { guestRequestTypes, repairType, taskCategories } from '@/core/reference/typeTrees'
import type { TypeNodeRecord } from '@/core/reference/typeNode'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { mark } from '@/i18n/lang'
import { tmToolType } from '../../types/tmToolType'
import type { EntryTree } from './entries'

export interface TypeTree extends EntryTree {
  get(zubID: number): TypeNodeRecord | undefined
  /**
   * Null for a node that the tree does not know, which `storedEntries` relies on to show the
   * stored name instead.
   */
  getPath(ID: number): TypeNodeRecord[] | null
  load(): Promise<unknown>
  readonly isResolved: boolean
}

type Right = readonly [area: string, action: string]

/** What sets one kind of item apart in the form. */
export interface FormKind {
  /** The task kinds have a schedule and templates; the others take their defaults from a type. */
  isTask: boolean
  /**
   * Missing for a tool without a `categoryTreeKey`.
   */
  tree?: TypeTree
  tool?: TmToolRecord
  /** For a new item and for an edit, in the category "tasks", or "tmTool" for a tool. */
  titles: readonly [create: string, edit: string]
  templateKind?: 'task' | 'walk' | 'inspection'
  settings?: 'taskForm' | 'repairForm' | 'guestForm'
  /**
   * The action differs as well as the area: `public` for the task kinds, `private` for the others.
   */
  notPublicRight: Right
  createOthersRight: Right
  /** The state that keeps an outside member out of the searches. */
  exclusion: string
}

const task: FormKind = {
  isTask: true,
  tree: taskCategories,
  titles: [mark('Add task', 'tasks'), mark('Edit task', 'tasks')],
  templateKind: 'task',
  settings: 'taskForm',
  notPublicRight: ['task', 'public'],
  createOthersRight: ['tasks', 'createOther'],
  exclusion: areaLocks.tasks2,
}

/**
 * In a Map, a type that happens to be called `constructor` finds nothing, where a plain object
 * would give an inherited member.
 */
const KINDS = new Map<string, FormKind>(
  Object.entries({
    TASK: task,
    TODO: task,
    WALK: {
      ...task,
      titles: [mark('Add walkthrough', 'tasks'), mark('Edit walkthrough', 'tasks')],
      templateKind: 'walk',
    },
    INSPECTION: {
      ...task,
      titles: [mark('Add inspection', 'tasks'), mark('Edit inspection', 'tasks')],
      templateKind: 'inspection',
    },
    REPAIR: {
      isTask: false,
      tree: repairType,
      titles: [mark('Add repair order', 'tasks'), mark('Edit repair order', 'tasks')],
      settings: 'repairForm',
      notPublicRight: ['repair', 'private'],
      createOthersRight: ['repair', 'createOther'],
      exclusion: areaLocks.repairTool,
    },
    GUEST: {
      isTask: false,
      tree: guestRequestTypes,
      titles: [mark('Add guest request', 'tasks'), mark('Edit guest request', 'tasks')],
      settings: 'guestForm',
      notPublicRight: ['guest', 'private'],
      createOthersRight: ['guest', 'createOther'],
      exclusion: areaLocks.guestRequest,
    },
  } satisfies Record<string, FormKind>),
)

/**
 * The detail title stands in for a missing create or edit title. Each call makes a new object, so
 * two results for one tool are not identical.
 */
function toolKind(tool: TmToolRecord): FormKind {
  return {
    isTask: false,
    tool,
    tree: tool.categoryTreeKey ? tmToolType.forKey(tool.categoryTreeKey) : undefined,
    titles: [tool.titleCreate ?? tool.titleDetail, tool.titleEdit ?? tool.titleDetail],
    notPublicRight: [tool.accessedType, 'private'],
    createOthersRight: [tool.accessedType, 'write'],
    exclusion: areaLocks.taskTools,
  }
}

export const isBuiltInKind = (type: string): boolean => KINDS.has(type)

/**
 * False for a tool's type and for an unknown one, even though `kindOf` answers an unknown type
 * without a tool with the entry of a task.
 */
export const isTaskKind = (type: string): boolean => KINDS.get(type)?.isTask ?? false

export function kindOf(type: string, tool?: TmToolRecord): FormKind {
  return KINDS.get(type) ?? (tool ? toolKind(tool) : task)
}
