/*
 * Builds the dashboard source for one kind of posts. A module's configuration is turned into the
 * filters of the post lists, these go out with a request for the first page, and the posts in the
 * answer become row entries. Choosing and asking both rest on OWNERS: the choices on offer are cut
 * down to the owners that it can translate, and filtersOf does the translation.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { postLists } from '@/posts/list/listKinds'
import { postKinds, type PostKind } from '@/posts/post/postKinds'
import { postsIn, type PostListingAnswer } from '@/posts/post/postsApi'
import { allUpToDate } from '@/shell/items/itemChanges'
import { getItemURL } from '@/shell/items/itemUrl'
import { applyPatch, signatureOf, type Filters } from '@/shell/list/filters/filters'
import { filtersListService } from '@/shell/list/vocabulary/filtersListService'
import { lazily } from '../../../statistic/contract/lazily'
import { listFiltersOf } from './listFilters'
import type { ListSource } from './listSource'

const row = lazily(() => import('@/posts/list/PostRow.vue'))

/** Boards name the owner of an entry alike for all lists. The lists of posts have words of their own. */
const OWNERS = new Map([
  ['my', '/mine'],
  ['byMe', '/mine/byMe'],
  ['forMe', '/mine/forMe'],
  ['all', '/all'],
])

function filtersOf(config: Record<string, unknown>): Filters {
  const stored = listFiltersOf(config)
  // The owner has to come after the spread, or the word that the board stores would win. 'byMe'
  // becomes '/mine/byMe'; a missing or unlisted owner becomes '/mine'.
  return applyPatch({}, { ...stored, filter: OWNERS.get(String(stored.filter)) ?? '/mine' })
}

export function postSource(kind: PostKind): ListSource {
  const { base, path, listField } = postKinds[kind]
  const { icon, emptyTitle } = postLists[kind]
  return {
    path,
    icon,
    emptyTitle,
    row,
    owners: () => filtersListService.getFiltersList().filter(({ value }) => OWNERS.has(value ?? '')),
    filtersOf,
    read(config, name) {
      const filters = filtersOf(config)
      // The signature of the filters stands beside the module's name, so that a changed
      // configuration describes a different reading.
      const place = { name, of: base + signatureOf(filters) }
      const answers = ajax<PostListingAnswer>(`${base}.json`, { place }).postc({ ...filters, first: 0 })
      return answers.map((answer) => {
        const posts = postsIn(kind, ensureHolds(answer, listField, 'results')) ?? []
        return allUpToDate(posts, answers.askedAt()).map((post) => ({
          key: String(post.ID),
          address: getItemURL(post),
          // Vue turns a missing boolean prop into false, for which the row would draw a check box.
          props: { post, selected: undefined },
        }))
      })
    },
  }
}
