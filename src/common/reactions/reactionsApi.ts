/*
 * Sends a member's reactions to one subject and keeps the pool that the server answers with.
 * `react` and `unreact` wait for that answer, replace the pool, and only then tell the listeners
 * on the bus. The types to choose from are loaded apart from this, and one cache in the module
 * shares them among all callers.
 */
import { markRaw, shallowRef } from 'vue'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { createEventBus } from '@/lib/eventBus'
import { objectToQueryString } from '@/lib/objectToQueryString'
import { path } from '@/lib/path'
import { toList, toNumber, type WireNumber } from '@/lib/wire'
import {
  toReactionPool,
  type MemberReaction,
  type ReactionPool,
  type ReactionSubject,
  type ReactionType,
  type WireReactionPool,
} from './reactionRecord'

interface ReactionOptions {
  /** The zub's, from `getReactionTypesForMoments`. */
  reactionTypes: readonly ReactionType[]
  subjectReactionPool?: ReactionPool | null
  /** "You and 2 others" in place of "3". On by default. */
  summaryAsText?: boolean
}

/** In the list of who reacted, `subjectID` is the member. */
interface WireMemberReaction {
  subjectID: WireNumber
  reactionType: { id: WireNumber }
}

/** The reactions to one subject. `base` is "/moments/reactions" or "moments/reactions/comments". */
function getApi(base: string, subject: ReactionSubject, options: ReactionOptions) {
  const bus = createEventBus<Record<'reacted' | 'unreacted', [pool: ReactionPool]>>()
  // Shallow, so a change shows only when the whole pool is replaced, as `react` and `unreact` do.
  // Without a pool to start from, it is empty and has no own type.
  const pool = shallowRef(options.subjectReactionPool ?? toReactionPool({}))

  async function send(action: 'react' | 'unreact', body: object): Promise<ReactionPool> {
    const { data } = await ajax<{ data: WireReactionPool }>(`${base}/${action}`)
      .post(body)
      .then(ensureSuccess)
    return toReactionPool(data)
  }

  /** Replaces the member's earlier reaction. */
  async function react(reactionTypeID: string): Promise<void> {
    // Assigned only after the answer has passed `ensureSuccess`. A refusal rejects before that, so
    // the old pool stays and no event goes out.
    pool.value = await send('react', { reactionTypeID, ...subject })
    bus.emit('reacted', pool.value)
  }

  async function unreact(): Promise<void> {
    // The own type is cleared whatever the answer says, so that the next toggle of the same type
    // reacts again.
    pool.value = { ...(await send('unreact', subject)), reactionTypeID: null }
    bus.emit('unreacted', pool.value)
  }

  // `markRaw` keeps Vue from wrapping the object in a proxy. Reading `pool` is tracked all the
  // same, as its getter reads the ref.
  return markRaw({
    options: { summaryAsText: true, ...options },
    $on: bus.on.bind(bus),
    react,
    unreact,

    get pool() {
      return pool.value
    },

    // Compared as strings, because the pool holds the type ID as one: both 3 and "3" take back an
    // own "3". Any other type replaces the own one.
    toggleReaction: (typeID: WireNumber) =>
      String(typeID) === pool.value.reactionTypeID ? unreact() : react(String(typeID)),

    async getSubjectReactions(): Promise<MemberReaction[]> {
      // The subject's ID goes into the path, and again into the query along with the other fields
      // that name the subject.
      const address = `${base}${path`/users/${subject.subjectID}`}?${objectToQueryString(subject)}`
      const { data } = await ajax<{ data?: WireMemberReaction[] }>(address).get().then(ensureSuccess)
      return toList(data).map(({ subjectID, reactionType }) => ({
        userID: toNumber(subjectID),
        reactionTypeID: String(reactionType.id),
      }))
    },
  })
}

export type ReactionsApi = ReturnType<typeof getApi>

/**
 * Holds promises and not results, so calls that come during a load share its one request.
 */
const typesByZub = new Map<number, Promise<ReactionType[]>>()

async function loadReactionTypesForMoments(zubID: number): Promise<ReactionType[]> {
  const { data } = await ajax<{ data?: (Omit<ReactionType, 'id'> & { id: WireNumber })[] }>(
    path`moments/reactions/types?zubIDs[]=${zubID}&returnRawData=false`,
  )
    .get()
    .then(ensureSuccess)
  return toList(data).map((type) => ({ ...type, id: String(type.id) }))
}

export const reactions = {
  getApi,

  /** Loaded once per zub. A failed load gives no types, and the next call tries again. */
  getReactionTypesForMoments(zubID: number): Promise<ReactionType[]> {
    // The `catch` runs later than the `set` below, so the delete does remove the failed entry.
    // Callers that already hold this promise get an empty list, and a later call starts a new
    // load.
    const types =
      typesByZub.get(zubID) ??
      loadReactionTypesForMoments(zubID).catch(() => {
        typesByZub.delete(zubID)
        return []
      })
    typesByZub.set(zubID, types)
    return types
  },
}
