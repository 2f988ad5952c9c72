/*
 * Manages custom fields and the data types that group them, for repairs and assets alike. Types
 * store only the IDs of their fields, which withFields resolves when a type is sent. The two list
 * routes show what belongs to the requested module and to the member's own zubIDs, while changes
 * go through managed, which checks the right before anything is written.
 */
import type { Api, Call } from '../api'
import type { Fields } from '../fields'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import { dataTypesOf, type DemoDataType } from './dataTypes'

interface Owned {
  zubID: number
  module: string
}

const ownerOf = (body: Fields): Owned => ({ zubID: body.number('zubID'), module: body.text('module') })

const definitionOf = (body: Fields) => ({
  name: body.text('name'),
  fieldType: body.text('fieldType'),
  isRequired: body.text('isRequired'),
  meta: body.record('meta').raw,
})

export function dataTypeRoutes(api: Api): void {
  const { demo } = api
  const store = dataTypesOf(demo)

  // The ID of a deleted field may remain in a type; it is skipped here.
  const withFields = ({ fieldIDs, ...type }: DemoDataType) => ({
    ...type,
    customFields: fieldIDs.flatMap((ID) => store.fields.get(ID) ?? []),
  })

  function listed<Entry extends Owned>(entries: Map<number, Entry>, { body, userID }: Call): Entry[] {
    const zubIDs = zubIDsOf(memberOf(demo, userID))
    return [...entries.values()].filter(
      ({ module, zubID }) => module === body.text('module') && zubIDs.includes(zubID),
    )
  }

  // The right is checked against the entry's own zubID and module. For a new entry those are the
  // values requested, for a stored one the values it was saved with.
  function managed<Entry extends Owned>(entry: Entry | undefined, userID: number): Entry {
    if (!entry) refuse('not found')
    const action = entry.module === 'asset' ? 'administrate' : 'editCategoryTree'
    return hasRight(memberOf(demo, userID), entry.zubID, entry.module, action) ? entry : refuse('no access')
  }

  api.post('customField/listDataTypes', (call) => ({
    success: true,
    listDataTypes: listed(store.types, call).map(withFields),
  }))
  api.post('customField/listCustomFields', (call) => ({
    success: true,
    listCustomFields: listed(store.fields, call),
  }))
  api.post('customField/dataTypeInfo/:ID', ({ params }) => {
    const type = store.types.get(params.number('ID'))
    return { success: true, dataTypeInfo: type ? withFields(type) : null }
  })
  api.post('customField/listCustomFieldValues', ({ body }) => ({
    success: true,
    customFieldValuesList: store.values.get(body.number('poolID')) ?? [],
  }))

  // Both paths work on the same store; it is the module of an entry that keeps the two areas
  // apart.
  for (const base of ['repairTypes', 'assetManagement']) {
    const write = (path: string, change: (call: Call) => void) =>
      api.post(`${base}/${path}`, (call) => {
        change(call)
        return { success: true }
      })

    write('createCustomField', ({ body, userID }) => {
      const owner = managed(ownerOf(body), userID)
      // The counter is raised for the key first, so the ID beside it reads the same number. Fields
      // and types share this counter.
      store.fields.set(++store.lastID, { ID: store.lastID, ...owner, ...definitionOf(body) })
    })
    write('editCustomField/:ID', ({ body, params, userID }) => {
      // zubID and module are not part of the definition, so an edit cannot move a field elsewhere.
      Object.assign(managed(store.fields.get(params.number('ID')), userID), definitionOf(body))
    })
    write('deleteCustomField/:ID', ({ params, userID }) => {
      store.fields.delete(managed(store.fields.get(params.number('ID')), userID).ID)
    })

    write('saveDataType', ({ body, userID }) => {
      const fieldIDs = body.records('customFieldsList').map((entry) => entry.number('customFieldID'))
      // An empty list passes, so a type may have no fields.
      if (!fieldIDs.every((ID) => store.fields.has(ID))) badRequest('unknown custom field')
      // An unknown dataTypeID gives undefined, which managed refuses. A new type uses up its ID
      // even if the right is then denied, so the numbering can have gaps.
      const known = body.has('dataTypeID')
        ? store.types.get(body.number('dataTypeID'))
        : { ID: ++store.lastID, ...ownerOf(body) }
      // Builds a new object, so the stored type stays untouched until the right is confirmed. An
      // existing type keeps its ID, zubID and module.
      const type = { ...managed(known, userID), name: body.text('name'), fieldIDs }
      store.types.set(type.ID, type)
    })
    write('deleteDataType/:ID', ({ params, userID }) => {
      store.types.delete(managed(store.types.get(params.number('ID')), userID).ID)
    })
  }
}
