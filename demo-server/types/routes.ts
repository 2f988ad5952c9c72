/*
 * Serves the task tools' type trees and lets members who may edit a category tree save, move and
 * delete its types. The same two editor routes are registered for three kinds of tree, which
 * differ in base path, area of the right and way to the forest. Each edit goes through `editable`,
 * which finds the node and checks the right. Edits then change the found nodes in place.
 */
import type { WireTypeFields } from '@/core/reference/typeNode'
import type { Api, Call } from '../api'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { referenceOf } from '../reference/seed'
import { flatten, isWithin, node, pathTo, toWire, type DemoForest } from '../reference/tree'
import { GUEST_TYPE, REPAIR_TYPE } from '../reference/typeTrees'
import { badRequest, refuse } from '../refusals'
import type { Demo } from '../state'
import { dataTypeRoutes } from './dataTypeRoutes'
import { DATA_TYPE, dataTypesOf } from './dataTypes'
import { toolTreesOf } from './toolTrees'
import { typeFieldsIn } from './typeFields'

type TypeForest = DemoForest<WireTypeFields>

function seedAssignments(demo: Demo): void {
  const { repairTypes, guestRequestTypes } = referenceOf(demo)
  const assignments = [
    [repairTypes, REPAIR_TYPE.lift, DATA_TYPE.lift],
    [repairTypes, REPAIR_TYPE.waterDamage, DATA_TYPE.waterDamage],
    [guestRequestTypes, GUEST_TYPE.taxi, DATA_TYPE.transfer],
  ] as const
  for (const [forest, typeID, dataTypeID] of assignments) {
    // The path runs from the root down, so its last node is the type itself.
    const type = pathTo(forest, typeID).at(-1)
    if (type)
      type.fields = {
        ...type.fields,
        dataTypeID,
        dataTypeName: dataTypesOf(demo).types.get(dataTypeID)?.name,
      }
  }
}

export function typeRoutes(api: Api): void {
  const { demo } = api
  let lastID = 90_000
  seedAssignments(demo)
  dataTypeRoutes(api)

  // The lookup goes through a Map, so a key such as 'constructor' finds nothing instead of an
  // inherited property. The editor routes use it too, so their POST requests need `key` in the
  // query.
  const toolForest = ({ query }: Call) =>
    new Map(Object.entries(toolTreesOf(demo))).get(query.text('key')) ?? refuse('unknown tree')
  api.get('tmToolTypes/get', (call) => ({
    success: true,
    types: toWire(toolForest(call), zubIDsOf(memberOf(demo, call.userID))),
  }))

  function editorRoutes(base: string, area: string, forestOf: (call: Call) => TypeForest): void {
    function editable(call: Call, field: string) {
      const forest = forestOf(call)
      const path = pathTo(forest, call.body.number(field))
      // The house is the key of the root that the path starts from. The right is checked for that
      // house, not for one named by the request.
      const [zubID = 0] = [...forest].find(([, root]) => root === path[0]) ?? []
      const type = path.at(-1) ?? refuse('type not found')
      if (!hasRight(memberOf(demo, call.userID), zubID, area, 'editCategoryTree')) refuse('no access')
      return { type, parent: path.at(-2) }
    }

    api.post(`${base}/save`, (call) => {
      const { body } = call
      // A new type has no parent yet and gets an ID from 90001 upwards. The right to create it is
      // checked through `parentID` below.
      const { type, parent } = body.has('typeID')
        ? editable(call, 'typeID')
        : { type: node<WireTypeFields>(++lastID, ''), parent: undefined }
      // An existing type without a parent is a root. It can be renamed but not moved, so its
      // `parentID` is not read.
      const isRoot = body.has('typeID') && !parent
      const newParent = isRoot ? undefined : editable(call, 'parentID').type
      // Moving a type under its own descendant would cut the whole branch off from its root.
      if (newParent && isWithin(forestOf(call), newParent.ID, type.ID))
        badRequest('a type cannot lie below itself')

      type.name = body.text('name')
      type.fields = { ...type.fields, ...typeFieldsIn(demo, body) }
      // A type that keeps its parent keeps its place among its siblings, while a moved or new one
      // goes to the end.
      if (newParent !== parent) {
        parent?.children.splice(parent.children.indexOf(type), 1)
        newParent?.children.push(type)
      }
      return { success: true }
    })

    api.post(`${base}/deleteType`, (call) => {
      const { type, parent } = editable(call, 'typeID')
      if (!parent) badRequest('a root cannot be deleted')
      const isRecursive = call.body.flag('recursive')
      // Notes the names of just the nodes that go. Without `recursive` that is one node, as its
      // children stay in the tree.
      for (const { ID, name } of isRecursive ? flatten(type) : [type])
        referenceOf(demo).formerTypes.set(ID, name)
      // The children take the place of a type deleted alone: A, B, C with b1 and b2 below B
      // becomes A, b1, b2, C. With `recursive` it becomes A, C.
      parent.children.splice(parent.children.indexOf(type), 1, ...(isRecursive ? [] : type.children))
      return { success: true }
    })
  }

  editorRoutes('repairTypes', 'repair', () => referenceOf(demo).repairTypes)
  editorRoutes('guestRequestTypes', 'guest', () => referenceOf(demo).guestRequestTypes)
  editorRoutes('tmToolTypes', 'glitch', toolForest)
}
