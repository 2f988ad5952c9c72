import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import type { TaskRecord } from '../../item/taskRecord'
import type { EventAnswer } from '../../item/tasksApi'
import { toTask } from '../../item/toTask'
import { buildRequest, type PreparedForm } from './buildRequest'

export interface SaveAnswer {
  success: true
  event: TaskRecord
}

function endpointOf(kind: string, tool?: TmToolRecord): string {
  if (kind === 'EVENT') return 'calendar2/edit'
  return tool?.v2_tasks_type === kind ? `${tool.baseCtrl}/edit` : 'tasks2/edit'
}

/** Saves an item, a template or a draft. A failure rejects, and `showSaveFailure` puts it into words. */
export async function store(form: PreparedForm, kind: string, tool?: TmToolRecord): Promise<SaveAnswer> {
  const answer = await ajax<EventAnswer>(endpointOf(kind, tool)).post(buildRequest(form, kind))
  return { success: true, event: toTask(ensureSuccess(answer).event) }
}
