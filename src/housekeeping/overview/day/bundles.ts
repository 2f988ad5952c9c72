import { mark, t, tKey } from '@/i18n/lang'
import { groupBy } from '@/lib/collections/groupBy'
import { primaryTaskOf } from '../../works/workFacts'
import type { PpmTaskRecord, WorkGroupRecord } from '../../works/workRecords'

/** The work of one member, of nobody, or of one task. */
export interface Bundle {
  key: string
  userID?: number
  /** For a bundle that is no member's. */
  title?: string
  works: WorkGroupRecord[]
}

/** Bundles under one heading. */
export interface Shelf {
  key: string
  title?: string
  bundles: Bundle[]
}

const rankOf = (userID: number, works: WorkGroupRecord[]) =>
  userID ? Number(works.every(({ routineType }) => routineType === 'inspection')) : 2

/** Those who only inspect come after those whose work they inspect, and unassigned work comes last. */
export function byMember(
  works: readonly WorkGroupRecord[],
  withUnassigned: boolean,
  shelfKey = '',
): Bundle[] {
  return [...groupBy(works, ({ userID }) => userID)]
    .filter(([userID]) => userID || withUnassigned)
    .sort((a, b) => rankOf(...a) - rankOf(...b))
    .map(([userID, works]) => ({
      key: `${shelfKey}/${userID}`,
      works,
      ...(userID ? { userID } : { title: t('Unassigned', 'housekeeping') }),
    }))
}

const MANUAL = 'manual'

const recipientsOf = (work: WorkGroupRecord | undefined) => (work && primaryTaskOf(work)?.recipients) ?? []

function recipientKeyOf(work: WorkGroupRecord): string {
  const refs = recipientsOf(work).map(({ ID, meta }) => `${meta ? 'g' : 'u'}_${ID}`)
  return refs.sort().join(';') || MANUAL
}

/** Maintenance by whom its task is meant for. Work that is handed out by hand comes first. */
export function byRecipients(works: readonly WorkGroupRecord[]): Shelf[] {
  return [...groupBy(works, recipientKeyOf)]
    .sort(([a], [b]) => Number(b === MANUAL) - Number(a === MANUAL))
    .map(([key, works]) => {
      const names = recipientsOf(works[0])
        .toSorted((a, b) => Number(!a.meta) - Number(!b.meta) || a.name.localeCompare(b.name))
        .map(({ name }) => name)
      const title = names.join(', ') || t('Manual assignment', 'housekeeping')
      return { key, title, bundles: byMember(works, true, key) }
    })
}

const TASK_TARGETS = new Map([
  ['guestRooms', mark('Guest rooms', 'housekeeping')],
  ['commonAreas', mark('Common areas', 'housekeeping')],
  ['assets', mark('Assets', 'housekeeping')],
])

/** Maintenance by task, and the tasks by what they are for. A work stands under each of its tasks. */
export function byTask(works: readonly WorkGroupRecord[]): Shelf[] {
  const tasks = new Map(works.flatMap((work) => work.tasks.map((task) => [task.ID, task] as const)))
  const targetOf = ({ taskFor = '' }: PpmTaskRecord) => (TASK_TARGETS.has(taskFor) ? taskFor : 'other')
  const byTarget = groupBy([...tasks.values()], targetOf)

  return [...TASK_TARGETS, ['other', mark('Other', 'housekeeping')] as const].map(([key, title]) => ({
    key,
    title: tKey(title, 'housekeeping'),
    bundles: (byTarget.get(key) ?? []).map(({ ID, name }) => ({
      key: `task/${ID}`,
      title: name,
      works: works.filter((work) => work.tasks.some((task) => task.ID === ID)),
    })),
  }))
}
