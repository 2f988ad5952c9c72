import {
  asyncRecipientsSearch,
  type RecipientSearchOptions,
} from '@/common/pickers/recipients/asyncRecipientsSearch'
import type { TaskForm } from '../useTasksCreateCtrl'

type Scope = Pick<TaskForm, 'form' | 'kind'>

/** The members and groups of the zub who may have to do with this kind of item. */
export function searchOptionsOf({ form, kind }: Scope): RecipientSearchOptions {
  return { zubs: form.zubID, exclusionCriteria: [kind.exclusion], withEmptyGroups: true }
}

/** Zub and exclusion are settled by the time that a section is shown. */
export function recipientSearchOf(scope: Scope, options: RecipientSearchOptions = {}) {
  return asyncRecipientsSearch.get({ ...searchOptionsOf(scope), ...options })
}
