/*
 * Builds the filter bar's fields for one kind of post from the filters now set. Kind-specific
 * fields stand between the owner field and the shared ones for person, period and zub. A field
 * that would offer no real choice comes out as false instead of being left out, so callers have to
 * expect false in the array. Options are read from the session, zub and template services on each
 * call, and nothing is kept here.
 */
import { recipientFilter, treeFilter } from '@/common/pickers/filters/pickerFilters'
import { templates } from '@/common/templates/templates'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import type { ChoiceField, FilterField, FilterOption } from '@/shell/list/bar/barConfig'
import type { Filters } from '@/shell/list/filters/filters'
import { ideaStates } from '../ideas/ideaStates'
import { postKinds, type PostKind } from '../post/postKinds'
import { postLists } from './listKinds'
import { userKeyOf } from './listRules'

/**
 * Each value is also the key of its label in the "header" texts, so a new one needs a text there.
 */
const OWNERS = ['/mine', '/mine/byMe', '/mine/forMe', '/mine/withMe', '/mine/commented', '/all']
/** Only of posts that can be put away, or published later. */
const FURTHER_OWNERS = ['/myArchive', '/unpublished']
/** Only links and saved filters name these. */
const UNLISTED_OWNERS = ['/myArchive/byMe', '/myArchive/withMe', '/myArchive/forMe', '/myArchive/commented']

function ownerField(kind: PostKind, { filter }: Filters): ChoiceField {
  const values = [...OWNERS, ...(postKinds[kind].hasArchive ? FURTHER_OWNERS : [])]
  const toOption = (value: string): FilterOption => ({ value, label: tKey(value, 'header') })
  const options = [
    ...values.map(toOption),
    ...UNLISTED_OWNERS.map((value) => ({ ...toOption(value), isUnlisted: true })),
  ]
  // The extra option takes the whole current filter as its value, so a longer one that merely
  // starts with "/otherUser" still matches an option.
  return {
    kind: 'choice',
    key: 'filter',
    label: t('Show', 'tasks'),
    // For the posts of one member, who is chosen below.
    options: filter?.startsWith('/otherUser')
      ? [...options, { value: filter, label: t('Member or group', 'tasks'), isImplied: true }]
      : options,
  }
}

/** The zubs of which the member sees posts of the kind. */
function zubField(kind: PostKind): ChoiceField | false {
  const { product } = postKinds[kind]
  // Ideas are offered only for the member's active zubs. The list itself comes from the sorted
  // zubs, which keeps the member's order.
  const candidates = kind === 'idea' ? user.getActiveZubs() : zubs.getArray()
  const options = user
    .getSortedZubs()
    .filter(({ ID, products }) => products.includes(product) && candidates.some((zub) => zub.ID === ID))
    .map(({ ID, name }) => ({ value: String(ID), label: name }))
  const all = { label: t('All', 'user') }
  // The count is taken before "All" is added: with one zub there is nothing to choose, and the
  // result is false.
  return (
    options.length > 1 && {
      kind: 'choice',
      key: 'zubID',
      label: t('Network', 'user'),
      options: [all, ...options],
    }
  )
}

function stateField(): ChoiceField {
  // The colour is the value that is filtered by, as in state "green"; the wording is only shown.
  const states = ideaStates().map(({ color, stateWording }) => ({ value: color, label: stateWording }))
  const options = [{ label: t('All ideas', 'ideas') }, ...states]
  return { kind: 'choice', key: 'state', label: t('State', 'tasks'), options }
}

function ideaCategoryField(zubID: number): ChoiceField | false {
  // Without a chosen zub the categories of all zubs are offered. An unknown zub gives an empty
  // list, and so no field.
  const categories = (zubID ? zubs.get()[zubID]?.ideaCategories : zubs.getAllIdeaCategories()) ?? []
  const options = categories.map(({ ID, name }) => ({ value: String(ID), label: name }))
  const all = { label: t('All', 'user') }
  return (
    options.length > 0 && {
      kind: 'choice',
      key: 'categoryID',
      label: t('Category', 'tasks'),
      options: [all, ...options],
    }
  )
}

export function postFilterFields(kind: PostKind, filters: Filters): (FilterField | false)[] {
  const ofKind: (FilterField | false)[] =
    kind === 'idea'
      ? [stateField(), ideaCategoryField(toNumber(filters.zubID))]
      : [
          { kind: 'flag', key: 'unreadOnly', label: t('Unread', 'ideas') },
          templates.templatesEnabled(kind) &&
            treeFilter(t('Category', 'tasks'), 'templateCategoryID', {
              templateCategories: kind,
              product: postKinds[kind].product,
            }),
        ]
  // The user key must be the one that the list rules read, "otherUserID" for ideas and "userID"
  // otherwise, or choosing a member would not switch the owner filter.
  return [
    ownerField(kind, filters),
    ...ofKind,
    recipientFilter(t('Member or group', 'tasks'), { userKey: userKeyOf(kind), groupKey: 'groupID' }),
    { kind: 'period', label: t('Period', 'tasks'), form: postLists[kind].periodForm },
    zubField(kind),
  ]
}
