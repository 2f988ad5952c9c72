/*
 * Checks how a path of categories becomes an edit form and how the form becomes a request. A path
 * runs from the root down to the category under test, its last entry, so inheritance is set up by
 * the order of the records alone.
 */
import { expect, test } from 'vitest'
import type { HandbookCategoryRecord } from '@/core/reference/handbookCategories'
import { inheritedFrom, toCategoryForm, toCategoryRequest } from './categoryForm'

const category = (ID: number, fields: Partial<HandbookCategoryRecord> = {}): HandbookCategoryRecord => ({
  ID,
  zubID: 1,
  treeID: 1,
  name: `Category ${ID}`,
  level: 1,
  l: 0,
  r: 0,
  children: [],
  approveCount: 0,
  defaultTemplateID: null,
  ...fields,
})

// In the third row 0 is a setting of its own but not an object, so approvalOf gives "none" instead
// of "inherited".
test.each([
  ['a root without approvers needs no approval', [category(1)], 0],
  ['a sub-category without approvers inherits them', [category(1), category(2)], 2],
  ['0 switches an inherited approval off', [category(1), category(2, { approvalPermission: 0 })], 0],
  ['approvers of its own', [category(1), category(2, { approvalPermission: { user: [4] } })], 1],
])('%s', (_, path, approval) => expect(toCategoryForm(path)?.approval).toBe(approval))

test('a category without readers of its own takes those of the nearest one above', () => {
  const above = { user: [], groups: [3] }
  const path = [
    category(1, { readPermission: above }),
    category(2),
    category(3, { readPermission: { user: [9] } }),
  ]
  // The last entry is left out of the search, so its own readers do not count.
  expect(inheritedFrom(path, 'readPermission')).toBe(above)
  expect(inheritedFrom(path, 'editPermission')).toBeNull()
})

test.each([
  [[4, 5], 2],
  [[4, 5, 6, 7], 3],
])('no more approvals are demanded than there are approvers (%j)', (user, approveCount) => {
  // Of the 3 stored approvals, two approvers leave min(3, 2) = 2.
  const path = [category(1), category(2, { approvalPermission: { user }, approveCount: 3 })]
  const form = toCategoryForm(path)
  expect(form && toCategoryRequest(path, form)).toEqual({
    categoryID: 2,
    name: 'Category 2',
    newParent: 1,
    defaultTemplateID: null,
    readRights: null,
    editRights: null,
    approvalBy: { user, group: [] },
    approveCount,
    approvalSetting: 1,
  })
})
