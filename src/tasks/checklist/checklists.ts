import { getButtonConfig } from './engine/addButtons'
import { createChecklistApi, type ChecklistApi } from './engine/ChecklistApi'
import type { ChecklistOptions } from './engine/state'
import type { ChecklistRecipients, ChecklistSubject } from './records'
import type { WireChecklist, WireResponse } from './wire'

export type ChecklistBase = 'tm2/checklists' | 'handover/checklists' | 'housekeeping/checklists'

export const checklists = {
  /** The interface of one checklist of one subject. It works on its own copy of what it is given. */
  getApi(
    apiBase: ChecklistBase,
    subject?: ChecklistSubject | null,
    checklist?: WireChecklist | null,
    responses?: readonly WireResponse[] | null,
    recipients?: ChecklistRecipients | null,
    options: ChecklistOptions = {},
  ): ChecklistApi {
    return createChecklistApi({
      apiBase,
      subject: subject ?? {},
      checklist,
      responses: responses ?? [],
      recipients: recipients ?? {},
      options,
    })
  },

  getButtonConfig,
}
