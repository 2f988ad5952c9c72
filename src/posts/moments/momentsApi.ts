import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, type WireList } from '@/lib/wire'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { readBack } from '@/shell/list/paging/readBack'
import { toMoment, type MomentRecord, type WireMoment } from './momentRecord'

export interface MomentsAnswer extends PageAnswer {
  moments?: WireList<WireMoment>
}

interface MomentAnswer {
  success?: boolean
  moment?: WireMoment | null
}

export interface MomentToSave {
  /** Only for a change. */
  momentID?: number
  text: string
  ticket?: string
  zubID: number
}

function momentIn(answer: MomentAnswer): MomentRecord {
  const { moment } = ensureNotRefused(answer)
  if (!moment) throw new Error('The answer holds no moment')
  return toMoment(moment)
}

/** The endpoints of the moments. A refusal rejects. */
export const momentsApi = {
  listing: 'moments.json',

  momentsIn: ({ moments, success }: MomentsAnswer): MomentRecord[] | undefined =>
    moments || success ? readEach(moments, toMoment) : undefined,

  /** A read in the `background` does not count as the member having seen it. */
  get: (ID: number, { background }: { background?: true } = {}): Promise<MomentRecord> =>
    ajax<MomentAnswer>(path`moments.json/${ID}` + (background ? '?background=true' : ''))
      .get()
      .then(momentIn),

  /** The member's own of one zub, the newest first, back to `newestID`. */
  newestOf: (createrID: number, zubID: number, newestID?: number): Promise<MomentRecord[]> =>
    readBack(
      async (first) =>
        ensureNotRefused(await ajax<MomentsAnswer>('moments.json').post({ zubID, createrID, first })),
      (answer) => momentsApi.momentsIn(answer) ?? [],
      ({ ID }) => ID,
      newestID,
    ),

  save: (moment: MomentToSave) => ajax('moments/save').post(moment).then(ensureSuccess),

  delete: (momentID: number) =>
    ajax(path`moments/delete/${momentID}`)
      .post({ momentID })
      .then(ensureSuccess),

  /** Gives the moment with the member's new role, if the server names it. */
  observe: async (ID: number): Promise<MomentRecord | undefined> => {
    const { moment } = ensureNotRefused(await ajax<MomentAnswer>(path`moments/observe/${ID}`).get())
    return moment ? toMoment(moment) : undefined
  },
}
