/*
 * Checks that independent places name the same exclusion state for a kind of item: the lookup by
 * type, the kind table and, where a row gives one, the recipient search of the editor.
 */
import { expect, it } from 'vitest'
import { zubs } from '@/core/zubs/zubs'
import { kindOf } from '../form/model/kindTable'
import { guestEditor, repairEditor, toolEditor } from '../types/editorKinds'
import { exclusionCriterionOf } from './kinds'

const tree = { key: 'causes' }
const tool = {
  ...{ key: 'finds', name: 'Finds', titleListing: 'Finds', titleDetail: 'Find', v2_tasks_type: 'TOOL2' },
  ...{ baseCtrl: '', productName: '', accessedType: '', trees: [tree] },
}

it.each([
  ['REPAIR', 'noRepair', repairEditor],
  ['GUEST', 'noGuestRequest', guestEditor],
  ['TOOL2', 'noGlitch', () => toolEditor(tool.key, tree)],
  ['WALK', 'noTasks', undefined],
] as const)('finds for a %s nobody with the state "%s", wherever one looks', (type, state, editor) => {
  // Has to come before the criteria are gathered: `exclusionCriterionOf` asks `zubs` which types
  // are tools, and an unknown type gets the criterion for plain tasks.
  zubs.set({ 1: { ID: 1, name: '', products: [], users: {}, groups: {}, tmTools: [tool] } })
  const criteria = [
    exclusionCriterionOf(type),
    kindOf(type, type === 'TOOL2' ? tool : undefined).exclusion,
    ...(editor?.().recipientSearch.exclusionCriteria ?? []),
  ]
  // The set folds equal criteria into one, so a single deviating source fails the row.
  expect(new Set(criteria)).toEqual(new Set([state]))
})
