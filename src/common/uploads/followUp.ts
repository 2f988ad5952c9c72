import { isRecord, toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../attachments/attachmentRecord'
import type { FollowingStep } from '../unsent/followingSteps'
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

/** How to read what each area's origin has attached already. */
export type AttachmentReaders = Record<
  FollowUpOrigin['area'],
  (key: { ID?: number; taskID?: number; dayID?: number }) => Promise<readonly AttachmentRecord[] | undefined>
>

/** The member can do nothing about a refusal: the entry is there, and no item has another way to note it. */
export const followUpStep = (readers: AttachmentReaders): FollowingStep<FollowUpOrigin> => ({
  async run({ area, type, key, poolId, entryType }, answer, isAgain) {
    if (!('event' in answer) || !isRecord(answer.event)) return
    const { event } = answer
    const role = `${entryType}/followUp`
    const isIt = (one: AttachmentRecord) =>
      one.role === role && isRecord(one.item) && toNumber(one.item.taskID) === toNumber(event.taskID)
    if (isAgain && (await readers[area](key))?.some(isIt)) return
    const directlyAddTo = { type, ...key }
    await uploads
      .getApi(BASES[area], { ...key, poolId })
      .addReference(event, role, { hidden: true, directlyAddTo })
  },
})
