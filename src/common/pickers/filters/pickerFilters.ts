import type { Component } from 'vue'
import { parseId } from '@/lib/wire'
import { getGroupName } from '@/shell/groups/groups'
import type { CustomField } from '@/shell/list/bar/barConfig'
import { fromName } from '@/shell/members/memberLookup'
import { lazyPart } from '@/ui/lazy/lazyPart'
import { nodeLook, treeKindOf, type TreeSource } from '../trees/treeKinds'
import type { RecipientFilterOptions } from './filterValues'

// A list shows its chips without the pickers; they load with the filter sheet.
const RecipientFilter = lazyPart<Component>(() => import('./RecipientFilter.vue'))
const TreeFilter = lazyPart<Component>(() => import('./TreeFilter.vue'))

/** One member or one group. Leave a key out to offer only the other kind. */
export function recipientFilter(label: string, options: RecipientFilterOptions): CustomField {
  const { userKey, groupKey } = options
  return {
    kind: 'custom',
    keys: [userKey, groupKey].filter((key) => key !== undefined),
    label,
    component: RecipientFilter,
    props: { options },
    describe(filters) {
      const userID = parseId(userKey && filters[userKey])
      return userID ? fromName(userID) : getGroupName(parseId(groupKey && filters[groupKey]) ?? 0)
    },
  }
}

/** One node of a tree, by its ID. */
export function treeFilter(label: string, key: string, tree: TreeSource, zubID?: number): CustomField {
  return {
    kind: 'custom',
    keys: [key],
    label,
    component: TreeFilter,
    props: { filterKey: key, tree, zubId: zubID },
    describe: (filters) => nodeLook(treeKindOf(tree).service, Number(filters[key]), true).name,
  }
}
