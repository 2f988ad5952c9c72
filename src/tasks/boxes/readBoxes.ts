import { isRecord, toList, toNumber, type WireNumber } from '@/lib/wire'
import { getGlobalActions, getUserActions } from '../item/offeredActions'
import type { TaskActionRecord, TaskRecord, WireBoxButton } from '../item/taskRecord'
import { toAction } from '../item/toTask'

type Boxed = Pick<TaskRecord, 'boxes' | 'actions' | 'locationID'>

export interface BoxChoice {
  text: string
  actionObj: TaskActionRecord
}

export interface BoxButton {
  text: string
  /** One for a plain button. */
  choices: BoxChoice[]
}

/** An item that is created through a "post" field starts out at this item's location. */
function located(action: TaskActionRecord, locationID: number): TaskActionRecord {
  const additionalFields = action.additionalFields.map((field) =>
    field.type === 'post' ? { ...field, meta: { ...field.meta, locationID } } : field,
  )
  return { ...action, additionalFields }
}

function resolve(
  item: Boxed,
  action: WireBoxButton['action'],
  memberID: number,
): TaskActionRecord | undefined {
  if (!action) return undefined
  if (typeof action !== 'string') return located(toAction(action), item.locationID)
  const isNamed = (offered: TaskActionRecord) => offered.action === action
  const global = getGlobalActions(item).findLast(isNamed)
  return getUserActions(item, memberID).findLast(isNamed) ?? (global && located(global, item.locationID))
}

/** The item's boxes, with the buttons whose actions the member is offered. */
export function readBoxes(item: Boxed, memberID: number) {
  const toChoice = ({ text, action }: WireBoxButton): BoxChoice[] => {
    const actionObj = resolve(item, action, memberID)
    return actionObj ? [{ text: text ?? actionObj.text, actionObj }] : []
  }
  const toButton = (button: WireBoxButton): BoxButton[] => {
    const options = toList(button.options)
    const choices = (options.length ? options : [button]).flatMap(toChoice)
    return choices[0] ? [{ text: button.text ?? choices[0].text, choices }] : []
  }
  return toList(item.boxes)
    .map(({ title, buttons, values }) => ({
      title,
      buttons: toList(buttons).flatMap(toButton),
      values: toList(values).filter(({ value }) => value != null && value !== ''),
    }))
    .filter(({ buttons, values }) => buttons.length + values.length > 0)
}

/** The path of a node in a tool's tree; nothing while that tree is not there. */
export type TypeName = (key: string, ID: WireNumber) => string | undefined

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return []
  }
}

/** A stored tree value in words: the first entry's path, then every free text. */
export function parseTreeJson(json: string, typeName: TypeName, treeKey?: string): string {
  const entries = [parseJson(json)].flat().filter(isRecord)
  const key = treeKey ?? entries[0]?.key
  const ID = toNumber(entries[0]?.ID)
  const path = typeof key === 'string' && ID ? typeName(key, ID) : undefined
  return [path, ...entries.map(({ freetext }) => freetext)]
    .filter((text) => text && typeof text === 'string')
    .join(' ')
}
