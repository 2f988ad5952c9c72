/*
 * Loads the custom meta field types after the login process and keeps them as a record by key. The
 * two select kinds get their choices reshaped into options on the way in; other types pass through
 * as they came.
 */
import { loginProcess } from '@/core/session/loginProcess'
import { isRecord, readEach, type WireList, type WireNumber } from '@/lib/wire'
import { defineReference, type ReferenceAnswer } from './reference'

interface Choice {
  ID: WireNumber
  name: string
}

export interface WireMetaType {
  /** "tag", "text", "select", "mselect" and others. */
  type: string
  name: string
  select?: WireList<Choice>
}

export interface MetaType extends WireMetaType {
  /** For the two select kinds. */
  options?: { value: WireNumber; name: string }[]
}

export interface MetaTypesAnswer extends ReferenceAnswer {
  types?: Record<string, WireMetaType | null> | null
}

/**
 * A choice { ID: 3, name: 'Red' } becomes the option { value: 3, name: 'Red' }. The original
 * `select` stays beside the options.
 */
function extendData(type: WireMetaType): MetaType {
  if (type.type !== 'select' && type.type !== 'mselect') return type
  return { ...type, options: readEach(type.select, ({ ID, name }) => ({ value: ID, name })) }
}

/** The custom meta field types, by key. */
export const metaStructure = defineReference({
  endpoint: 'meta/getMetaTypes.json',
  cacheKey: 'meta',
  after: loginProcess,
  acceptsAnyAnswer: true,
  // A missing or null `types` gives an empty record, and an entry that is no record is left out
  // without harming the others.
  read: (answer: MetaTypesAnswer) => ({
    types: Object.fromEntries(
      Object.entries(answer.types ?? {}).flatMap(([key, type]) =>
        isRecord(type) ? [[key, extendData(type)]] : [],
      ),
    ),
  }),
})
