/*
 * Reads tips and product updates from the server and reports one as noticed. Wire records pass
 * through toTipp, which fills gaps and turns flags into booleans, so callers such as useTipps see
 * complete Tipp objects. Both reads check the answer before they convert it, and noticed gives its
 * answer to ensureNotRefused.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { readEach, toFlag, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'

/** A product update, or else a tip. */
export type TippKind = 'tipp' | 'update'

interface WireTipp {
  ID: WireNumber
  title?: string | null
  text?: string | null
  ignore?: WireFlag
  important?: WireFlag
  viewTime?: WireNumber | null
  update?: WireFlag
  createTime?: WireNumber | null
}

export interface Tipp {
  ID: number
  title: string
  /** Markup. */
  text: string
  /** The member has set it aside. */
  ignore: boolean
  important: boolean
  /**
   * Derived from the time of viewing: the wire has no flag of its own for it.
   */
  isSeen: boolean
  kind: TippKind
  createTime: number
}

const toTipp = (wire: WireTipp): Tipp => ({
  ID: toNumber(wire.ID),
  title: wire.title ?? '',
  text: wire.text ?? '',
  ignore: toFlag(wire.ignore),
  important: toFlag(wire.important),
  isSeen: toFlag(wire.viewTime),
  kind: toFlag(wire.update) ? 'update' : 'tipp',
  createTime: toNumber(wire.createTime),
})

/**
 * What getList adds to its request for each kind; only updates are narrowed to the app.
 */
const LISTS = { tipp: { type: 'tipps' }, update: { type: 'update', availableFor: 'app' } }

export const tippsApi = {
  async getList(kind: TippKind): Promise<Tipp[]> {
    const answer = await ajax<{ items?: WireList<WireTipp> }>('tipps/getList').post(
      { onlyUnignored: true, onlyStillValid: true, ...LISTS[kind] },
      false,
    )
    // The kind that was asked for replaces the one toTipp reads from the item's update flag, so an
    // entry always matches its list.
    return readEach(ensureHolds(answer, 'items').items, (item) => ({ ...toTipp(item), kind }))
  },

  async getByID(tippID: number): Promise<Tipp> {
    const answer = await ajax<{ success: boolean; currentTipp: WireTipp }>('tipps/getByID').post({ tippID })
    return toTipp(ensureSuccess(answer).currentTipp)
  },

  noticed: (itemID: number) => ajax('tipps/noticed').post({ itemID }).then(ensureNotRefused),
}
