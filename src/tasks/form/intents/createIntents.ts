import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { path } from '@/lib/path'
import type { WireNumber } from '@/lib/wire'
import { quivoraIntent, type IntentRecord } from '@/shell/intents/quivoraIntent'

/** The item that a new one is to be linked to. */
export interface IntentLink {
  linkNature?: string
  taskID?: WireNumber | null
  dayID?: WireNumber | null
  taskGroupID?: WireNumber | null
}

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    /** The kind as the sender names it. The form takes its own from the intent's type. */
    type?: string
    /** What the new item comes from, with `itemType` or `type` and its IDs. It is attached as the origin. */
    subject?: object
    locationID?: WireNumber | null
    /** A location that is no node of the tree. */
    locName?: string
    locExtra?: string
    categoryID?: WireNumber | null
    catExtra?: string
    assetID?: WireNumber | null
    useTemplateID?: WireNumber | null
    link?: IntentLink
  }
}

interface Target {
  path: string
  /** Goes into the query. */
  type?: string
}

const repair = (zubID: number) => ({ path: path`/repair/create/${zubID}/REPAIR` })

const TARGETS = new Map<string, (zubID: number) => Target>([
  ['create_task', (zubID) => ({ path: path`/tasks/create/${zubID}` })],
  ['create_walk', (zubID) => ({ path: path`/walk/create/${zubID}`, type: 'WALK' })],
  ['create_inspection', (zubID) => ({ path: path`/walk/create/${zubID}`, type: 'INSPECTION' })],
  ['create_repair', repair],
  ['createRepair', repair],
  ['create_guest', (zubID) => ({ path: path`/guest/create/${zubID}/GUEST` })],
])

const toolTypeOf = ({ type }: IntentRecord) => type.replace('create_generic_', '')

function toolTarget(type: string, zubID: number): Target {
  const tool = Object.values(zubs.getTmTools(zubID)).findLast(({ v2_tasks_type }) => v2_tasks_type === type)
  const route = tool?.templates?.form
    ? path`/tmTool/${tool.key}/create/${zubID}`
    : path`/tasks/create/${zubID}`
  return { path: route, type }
}

/** Lets any screen ask for a new task, walk, inspection, repair order, guest request or tool item. */
export function startCreateIntents(): void {
  quivoraIntent.addListener({
    match: (intent) =>
      TARGETS.has(intent.type) || zubs.getTmToolV2TasksType(intent.infos.zubID).includes(toolTypeOf(intent)),

    handle(intent) {
      const { zubID, useTemplateID } = intent.infos
      const inZub = zubID ?? user.get().homezubID
      const target = TARGETS.get(intent.type)?.(inZub) ?? toolTarget(toolTypeOf(intent), inZub)
      const query = {
        intentID: intent.id,
        zubID,
        useTemplateID: useTemplateID ?? undefined,
        type: target.type,
      }
      void router.push({ path: target.path, query })
    },
  })
}
