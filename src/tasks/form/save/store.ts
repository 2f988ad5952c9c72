import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import type { TaskRecord } from '../../item/taskRecord'
import { toTask } from '../../item/toTask'
import type { WireTask } from '../../item/wireTask'
import { buildRequest, type PreparedForm } from './buildRequest'

export interface SaveAnswer {
  success: true
  /** The server may confirm the save without it. */
  event?: TaskRecord
}

function endpointOf(kind: string, tool?: TmToolRecord): string {
  if (kind === 'EVENT') return 'calendar2/edit'
  return tool?.v2_tasks_type === kind ? `${tool.baseCtrl}/edit` : 'tasks2/edit'
}

/** Saves an item, a template or a draft. A failure rejects, and `showSaveFailure` puts it into words. */
export async function store(form: PreparedForm, kind: string, tool?: TmToolRecord): Promise<SaveAnswer> {
  const request = ajax<{ success?: boolean; event?: WireTask | null }>(endpointOf(kind, tool))
  const { event } = ensureSuccess(await request.post(buildRequest(form, kind)))
  const task = event && toTask(event)
  return { success: true, ...(task?.taskID && { event: task }) }
}
