import { isRecord } from '@/lib/wire'
import type { IntentResult } from '@/shell/intents/quivoraIntent'
import { uploads } from './uploads'
import type { UploadSubject } from './uploadWire'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    followUpOf?: FollowUpOrigin
  }
}

/** The work or task to which the new entry is attached, hidden, as its follow-up. */
export interface FollowUpOrigin {
  area: 'housekeeping' | 'tasks'
  type: string
  key: { ID: number } | { taskID: number; dayID: number }
  poolId?: UploadSubject['poolId']
  /** The kind of the new entry, in capitals. */
  entryType: string
}

const BASES = { housekeeping: 'housekeeping/attachement', tasks: 'tasks/attachement' } as const

export async function attachFollowUp(origin: FollowUpOrigin, answer: IntentResult): Promise<void> {
  if (!('event' in answer) || !isRecord(answer.event)) return
  const { area, type, key, poolId, entryType } = origin
  try {
    await uploads
      .getApi(BASES[area], { ...key, poolId })
      .addReference(answer.event, `${entryType}/followUp`, {
        hidden: true,
        directlyAddTo: { type, ...key },
      })
  } catch (failure) {
    console.warn('The follow-up could not be attached to its origin', failure)
  }
}
