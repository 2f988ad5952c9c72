import { computed, shallowRef } from 'vue'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { readAgain } from '../../sending/readAgain'
import type { TemplateRecord } from '../../templates/templateRecord'
import { WORDS } from '../formWords'
import type { LockTarget } from './postWriteLock'
import type { ItemRecord } from './formRecord'
import type { ItemKey } from './itemKey'
import { readOccurrence, type Occurrence, type OccurrenceReader } from './readOccurrence'

export interface StoredItemOptions<Detail> extends OccurrenceReader<Detail> {
  record: ItemRecord
  /**
   * What a stored item says, by the form's fields. `source` is the template or the draft whose hidden item it is, and `isChosen`
   * says that the member has just chosen that.
   */
  fieldsOf: (detail: Detail, source?: TemplateRecord, isChosen?: boolean) => object | Promise<object>
  /** Takes over what the item has beside its fields, such as files. */
  adopt: (detail: Detail, source?: TemplateRecord) => void
  /** Takes over what others have changed beside the fields since. */
  catchUpBeside?: (detail: Detail) => unknown
  /** What the edit lock needs, which occurrence it is, and the template that the item was made from. */
  about: (detail: Detail) => LockTarget & Occurrence & { templateID?: number | null }
  /** The item may be read, but not be changed now. */
  isClosed?: (detail: Detail) => boolean
}

/** The fields that mean the same in the form of a new item, which says all others in its own way. */
const ALIKE = [...WORDS, 'recipientList', 'observers', 'location', 'priority']
const alikeIn = (fields: object): object =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => ALIKE.includes(name)))

/** How the form of an item takes over what the server has: a template, a draft, or the item that is `edited`. */
export function createStoredItem<Detail>(options: StoredItemOptions<Detail>, attachOrigin: () => unknown) {
  const { form, input } = options.record
  /** Nothing until it has been read. */
  const edited = shallowRef<Detail>()
  const facts = computed(() => edited.value && options.about(edited.value))
  /** The occurrence to be changed, also once it has been moved to another day. */
  let eventID = options.record.left?.eventID
  const isClosed = () => edited.value !== undefined && (options.isClosed?.(edited.value) ?? false)

  /** Reads the item to be changed. `item` may leave the day to the server, or name a former one. */
  async function readItem(item: ItemKey): Promise<Detail> {
    const detail = await readOccurrence(options, item, eventID)
    const now = options.about(detail)
    item.dayID = now.dayID
    eventID = now.eventID
    return detail
  }

  /** The item's `fields`, and `put`, which fills the form with them. */
  async function contentOf(detail: Detail, source?: TemplateRecord, isChosen?: boolean) {
    const fields = await options.fieldsOf(detail, source, isChosen)
    function put(): void {
      Object.assign(form, fields)
      options.adopt(detail, source)
      attachOrigin()
    }
    return { fields, put }
  }

  /** The fields of the item that the draft of an edit changes. None if it is gone. */
  async function readOriginal(item?: ItemKey): Promise<object> {
    const reading = item && readAgain(readItem(item))
    const detail = await reading?.catch((failure: unknown) => {
      if (!(failure instanceof WordedFailure)) throw failure
    })
    return detail ? options.fieldsOf(detail) : {}
  }

  /** Reads the item again right before a save, so that this undoes nobody's changes. */
  async function catchUp(item: ItemKey, isEdit: boolean): Promise<void> {
    const detail = await readAgain(readItem(item))
    const now = await options.fieldsOf(detail)
    input.catchUp(isEdit ? now : alikeIn(now))
    if (isEdit) await options.catchUpBeside?.(detail)
  }

  return { edited, facts, isClosed, eventID: () => eventID, contentOf, readItem, readOriginal, catchUp }
}
