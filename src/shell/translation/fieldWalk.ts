import { isRecord } from '@/lib/wire'

interface Quests {
  quests?: { quest?: string | null }[]
}

/** The texts of a screen that live outside the translated record. */
export interface TranslatedExtras {
  checklistData?: Quests | null
  checklistFollowup?: Quests | null
  /** The record that holds a work group's `workDescription` and `workDescriptionFollowup`. */
  work?: { workDescription?: string | null; workDescriptionFollowup?: string | null }
}

/** One text on the screen. */
export interface TextSlot {
  /** What it said when it was found. */
  text: string
  read(): unknown
  write(text: string): void
}

function at(owner: unknown, key: string): unknown {
  return isRecord(owner) ? owner[key] : undefined
}

/** The entries of a list or of a map by ID. */
function entries(collection: unknown): unknown[] {
  return typeof collection === 'object' && collection ? Object.values(collection) : []
}

function always(owner: unknown, ...keys: string[]): TextSlot[] {
  if (typeof owner !== 'object' || !owner) return []
  return keys.map((key) => {
    const read = (): unknown => Reflect.get(owner, key)
    const value = read()
    return {
      text: typeof value === 'string' ? value : '',
      read,
      write: (text) => void Reflect.set(owner, key, text),
    }
  })
}

function filled(owner: unknown, ...keys: string[]): TextSlot[] {
  return always(owner, ...keys).filter(({ text }) => text)
}

function ofEach(collection: unknown, key: string): TextSlot[] {
  return entries(collection).flatMap((entry) => always(entry, key))
}

function assetSlots(asset: unknown): TextSlot[] {
  const status = at(asset, 'displayStatus')
  return [
    ...filled(asset, 'name', 'description', 'model', 'make', 'serialNumber'),
    ...always(status, ...Object.keys(status ?? {})),
    ...ofEach(at(asset, 'assetType'), 'name'),
  ]
}

function pollSlots(poll: unknown): TextSlot[] {
  return [...always(poll, 'title', 'text'), ...ofEach(at(poll, 'answers'), 'text')]
}

/** The screen shows its own copy of the quests, so they are read from the item and written to that copy. */
function checklistSlots(checklist: unknown, shown: Quests | null | undefined): TextSlot[] {
  const item = at(checklist, 'item')
  const targets = ofEach(shown?.quests, 'quest')
  return [
    ...filled(checklist, 'title'),
    ...filled(item, 'title'),
    ...ofEach(at(item, 'quests'), 'quest').map((slot, index) => ({
      ...(targets[index] ?? slot),
      text: slot.text,
    })),
  ]
}

function workSlots({ work, checklistData, checklistFollowup }: TranslatedExtras): TextSlot[] {
  return [
    ...filled(work, 'workDescription', 'workDescriptionFollowup'),
    ...ofEach(checklistData?.quests, 'quest'),
    ...ofEach(checklistFollowup?.quests, 'quest'),
  ]
}

/**
 * Every translatable text of a record, in the order of the request. The slots are fixed here, once, so that an
 * empty translation cannot shift later texts into other fields.
 */
export function fieldWalk(record: object, itemType: string, extras: TranslatedExtras = {}): TextSlot[] {
  if (itemType === 'comment') return filled(record, 'title', 'text')
  return [
    ...(itemType === 'article'
      ? always(at(record, 'showVersion'), 'title', 'text')
      : filled(record, 'title', 'text')),
    ...(itemType === 'moment' ? always(record, 'displayText') : []),
    ...ofEach(at(record, 'tagList'), 'text'),
    ...(itemType === 'amAsset' ? assetSlots(record) : []),
    ...pollSlots(at(record, 'poll')),
    ...checklistSlots(at(record, 'checklist'), extras.checklistData),
    ...filled(record, 'catName', 'locName'),
    ...ofEach(at(record, 'location'), 'name'),
    ...ofEach(at(record, 'category'), 'name'),
    ...(itemType === 'qvWorkGroup' ? workSlots(extras) : []),
  ]
}
