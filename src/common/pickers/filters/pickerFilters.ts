import type { Component } from 'vue'
import { t } from '@/i18n/lang'
import { parseId } from '@/lib/wire'
import { getGroupName } from '@/shell/groups/groups'
import type { CustomField } from '@/shell/list/bar/barConfig'
import { fromName } from '@/shell/members/memberLookup'
import { lazyPart } from '@/ui/lazy/lazyPart'
import { assetNames } from '../../assets/assetNames'
import { nodeLook, treeKindOf, type TreeSource } from '../trees/treeKinds'
import { splitTags, type RecipientFilterOptions } from './filterValues'

// A list shows its chips without the pickers; they load with the filter sheet.
const RecipientFilter = lazyPart<Component>(() => import('./RecipientFilter.vue'))
const TreeFilter = lazyPart<Component>(() => import('./TreeFilter.vue'))
const TagFilter = lazyPart<Component>(() => import('./TagFilter.vue'))
const AssetFilter = lazyPart<Component>(() => import('./AssetFilter.vue'))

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

/** Some of the known tags, joined by commas. */
export function tagFilter(label: string, key: string, tags: readonly string[], max = -1): CustomField {
  return {
    kind: 'custom',
    keys: [key],
    label,
    component: TagFilter,
    props: { filterKey: key, tags, max },
    describe: (filters) => splitTags(filters[key]).join(', '),
  }
}

export function assetFilter(label = t('Asset', 'mobileApp'), key = 'assetID'): CustomField {
  return {
    kind: 'custom',
    keys: [key],
    label,
    component: AssetFilter,
    props: { filterKey: key },
    describe: (filters) => assetNames.get(parseId(filters[key])),
  }
}
