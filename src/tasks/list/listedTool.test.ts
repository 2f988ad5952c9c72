/*
 * Checks how `listedTool` merges the records that two zubs have of one tool.
 */
import { expect, it, vi } from 'vitest'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { listedTool } from './listedTool'

it('lists a tool in the words of the current zub, with the trees of every zub', () => {
  function zub(ID: number, titleListing: string, ...treeKeys: string[]) {
    const trees = treeKeys.map((key) => ({ key, label: `${titleListing} ${key}` }))
    const stems = { baseCtrl: '', productName: '', accessedType: '', v2_tasks_type: 'TOOL1' }
    const tool = { key: 'complaints', name: '', titleListing, titleDetail: '', trees, ...stems }
    return { ID, name: '', products: [], users: {}, groups: {}, tmTools: [tool] }
  }
  // Both zubs have tree B. Zub 2 is made the current one, so its label for B wins, and zub 5 adds
  // just C.
  zubs.set({ 2: zub(2, 'Complaints', 'A', 'B'), 5: zub(5, 'Grumbles', 'B', 'C') })
  vi.spyOn(zubGlobals, 'zub', 'get').mockReturnValue({ ID: 2, name: '', products: [] })

  expect(listedTool('complaints')).toMatchObject({
    titleListing: 'Complaints',
    trees: [{ label: 'Complaints A' }, { label: 'Complaints B' }, { label: 'Grumbles C' }],
  })
  // A key that no zub knows gives no tool.
  expect(listedTool('unheardOf')).toBeUndefined()
})
