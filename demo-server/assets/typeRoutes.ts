/*
 * Registers the routes that read and change the trees of asset types, one tree for each zub, and
 * the custom fields that types bring with them. Changes to a type first find its tree, check the
 * right to administrate that zub and then alter the stored nodes in place. The fields of a type
 * are gathered along its path from the root, while whether a field is required is kept apart, as
 * pairs of type and field.
 */
import type { Api, Call } from '../api'
import type { Fields } from '../fields'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { flatten, isWithin, node, pathTo, toWire, type DemoNode } from '../reference/tree'
import { badRequest, refuse } from '../refusals'
import type { Demo } from '../state'
import { dataTypesOf } from '../types/dataTypes'
import { requireRight } from './access'
import { assetsOf } from './seed'
import type { TypeFields } from './types'

type TypeNode = DemoNode<TypeFields>

/** The fields of a type's own data type, after those that it inherits. */
export function customFieldsOf(demo: Demo, typeID: number) {
  const { types, required } = assetsOf(demo)
  const library = dataTypesOf(demo)
  const path = pathTo(types, typeID)
  // Gathering starts at the lowest type on the path that does not inherit, that type included;
  // with none it starts at the root, since -1 becomes 0. In root > A > B with A not inheriting, B
  // gets the fields of A and B. A type without settings counts as inheriting.
  const firstOwn = Math.max(
    0,
    path.findLastIndex(({ fields }) => fields?.inheritCustomFields === false),
  )
  const IDs = path
    .slice(firstOwn)
    .flatMap(({ fields }) => library.types.get(fields?.dataTypeID ?? 0)?.fieldIDs ?? [])
  // The set drops repeats and keeps the first place of each field. IDs that the library lacks are
  // skipped. Required is looked up for the asked type alone, so a pair set on an ancestor does not
  // carry over.
  return [...new Set(IDs)]
    .flatMap((ID) => library.fields.get(ID) ?? [])
    .map((field) => ({ ...field, required: required.has(`${typeID}/${field.ID}`) }))
}

/**
 * An absent ID or 0 is stored as null, meaning no data type.
 */
const fieldsOf = (body: Fields): TypeFields => ({
  dataTypeID: body.number('dataTypeID', 0) || null,
  inheritCustomFields: body.flag('inheritCustomFields'),
})

export function assetTypeRoutes(api: Api): void {
  const { demo } = api
  const state = () => assetsOf(demo)

  // The tree is recognised by comparing its root with the first node of the path, because nodes do
  // not name their zub. A root comes back without a parent, which callers must handle.
  function managed({ userID }: Call, typeID: number): { type: TypeNode; parent?: TypeNode } {
    const path = pathTo(state().types, typeID)
    const [zubID] = [...state().types].find(([, root]) => root === path[0]) ?? refuse('type not found')
    requireRight(demo, userID, zubID, 'administrate')
    return { type: path.at(-1) ?? refuse('type not found'), parent: path.at(-2) }
  }

  // Makes new nodes all the way down, so the stored tree keeps its plain form. Types without
  // settings are shown as inheriting.
  function described({ fields, children, ...type }: TypeNode): DemoNode {
    const dataTypeName = dataTypesOf(demo).types.get(fields?.dataTypeID ?? 0)?.name
    return {
      ...type,
      fields: { inheritCustomFields: true, ...fields, dataTypeName },
      children: children.map(described),
    }
  }

  // Checking the parent is enough, since the new type lands in the parent's tree.
  function add(call: Call, data: Fields) {
    const { type: parent } = managed(call, call.body.number('parentID'))
    parent.children.push(node(++state().lastID, data.text('name'), [], fieldsOf(data)))
    return { success: true }
  }

  api.get('assetManagement/getTypes', ({ userID }) => {
    const forest = new Map([...state().types].map(([zubID, root]) => [zubID, described(root)]))
    return { success: true, assetTypes: toWire(forest, zubIDsOf(memberOf(demo, userID))) }
  })

  api.post('assetTypes', (call) => add(call, call.body.record('assetTypeData')))

  api.post('assetManagement/saveType', (call) => {
    const { body } = call
    if (!body.has('typeID')) return add(call, body)
    // The default runs only when there is no parent, so a root is refused before anything changes.
    const { type, parent = badRequest('a root has no parent') } = managed(call, body.number('typeID'))
    const { type: target } = managed(call, body.number('parentID'))
    // Moving a type below itself would cut the branch off from the root and close it into a loop.
    if (isWithin(state().types, target.ID, type.ID)) badRequest('a type cannot lie inside itself')
    Object.assign(type, { name: body.text('name'), fields: fieldsOf(body) })
    // With an unchanged parent the type keeps its place among its siblings; otherwise it goes to
    // the end of the new parent's children.
    if (target !== parent) {
      parent.children = parent.children.filter((child) => child !== type)
      target.children.push(type)
    }
    return { success: true }
  })

  api.post('assetManagement/saveParentAssetType', (call) => {
    managed(call, call.body.number('typeID')).type.fields = fieldsOf(call.body)
    return { success: true }
  })

  api.post('assetManagement/deleteType', (call) => {
    // A root is refused because its assets and children would have no parent to move to.
    const { type, parent = badRequest('a root cannot be deleted') } = managed(
      call,
      call.body.number('assetTypeID'),
    )
    const isRecursive = call.body.flag('recursive')
    // Without the recursive flag just the type itself goes, and its children stay in the tree.
    const goneIDs = (isRecursive ? flatten(type) : [type]).map(({ ID }) => ID)
    // Assets of the removed types move up to the parent, so none is left with a type that is gone.
    for (const asset of state().assets) if (goneIDs.includes(asset.assetTypeID)) asset.assetTypeID = parent.ID
    // Children that stay take the exact place of the deleted type: deleting B from A, B, C leaves
    // A, then the children of B, then C.
    parent.children = parent.children.flatMap((child) =>
      child !== type ? child : isRecursive ? [] : type.children,
    )
    return { success: true }
  })

  api.get('customFields', ({ query, userID }) => {
    const zubID = query.number('zubID')
    requireRight(demo, userID, zubID, 'administrate')
    const customFields = [...dataTypesOf(demo).fields.values()].filter(
      (field) => field.zubID === zubID && field.module === query.text('module'),
    )
    return { success: true, customFields }
  })

  api.get('assetTypes/:typeID/customFields', ({ params }) => ({
    success: true,
    customFields: customFieldsOf(demo, params.number('typeID')),
  }))

  api.patch('assetTypes/:typeID/customFields/:fieldID', (call) => {
    // The same "type/field" form in which customFieldsOf looks the pair up; 7111/10 is the power
    // of a city boiler.
    const pair = `${managed(call, call.params.number('typeID')).type.ID}/${call.params.number('fieldID')}`
    if (call.body.record('assetTypeCustomFieldData').flag('required')) state().required.add(pair)
    else state().required.delete(pair)
    return { success: true }
  })
}
