import { beforeEach, vi } from 'vitest'
import { fakeServer, type SeenRequest } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { userCore } from '@/core/session/userCore'
import { isRecord } from '@/lib/wire'
import { checklists } from './checklists'
import type { ChecklistApi } from './engine/ChecklistApi'
import type { ChecklistRecipients, ChecklistSubject, QuestRecord } from './records'
import type { WireChecklist, WireQuest, WireResponse } from './wire'

export const ME = 7

/** What one test leaves unsent is not sent under the next one's login. */
let login = 1000
beforeEach(() => userCore.update({ ID: ++login }))

interface Setting extends Omit<WireChecklist, 'quests'> {
  subject?: ChecklistSubject
  responses?: WireResponse[]
  recipients?: ChecklistRecipients
}

/** For unit tests: a task's checklist whose quests have the IDs 1, 2, ..., with the current member as recipient. */
export function makeApi(quests: WireQuest[], { subject, responses, recipients, ...fields }: Setting = {}) {
  vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: ME })
  const api = checklists.getApi(
    'tm2/checklists',
    { taskID: 1, dayID: 0, ...subject },
    { ID: 9, mode: 'alone', ...fields, quests: quests.map((quest, index) => ({ ID: index + 1, ...quest })) },
    responses,
    recipients ?? { [ME]: { roles: ['recipient'] } },
  )
  api.show()
  return api
}

export function questOf(api: ChecklistApi, ID: number): QuestRecord {
  const quest = api.getQuest(ID)
  if (!quest) throw new Error(`There is no quest ${ID}`)
  return quest
}

export const statesOf = (api: ChecklistApi) =>
  api.checklist.quests.map((quest) => api.currentResp(quest).state)

export const bodyOf = ({ body }: SeenRequest) => (isRecord(body) ? body : {})

/** A server that stores every answer, unless `fault` gives another outcome or throws. */
export function answerServer() {
  const server = {
    fault: (_body: Record<string, unknown>): unknown => undefined,
    stored: new Array<Record<string, unknown>>(),
  }
  fakeServer(async (request) => {
    const body = bodyOf(request)
    const outcome = await server.fault(body)
    if (outcome) return outcome
    server.stored.push(body)
    return { success: true, changes: { new: [body] } }
  })
  return server
}

export function offline(): never {
  throw new TypeError('Failed to fetch')
}
