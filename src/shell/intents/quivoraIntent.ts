import { createEventBus } from '@/lib/eventBus'

/**
 * The facts that the asking screen passes along. The subject that listens for a type declares its own:
 *
 *     declare module '@/shell/intents/quivoraIntent' {
 *       interface IntentInfos { draft?: TemplateRecord }
 *     }
 */
export interface IntentInfos {
  zubID?: number
  /** The form does not go on to the item that it has saved. */
  preventOpening?: boolean
  /** Tells what has asked for the entry from all else, if it will ask again for as long as it knows of none. */
  askedBy?: string
}

/** The server's answer to the save that ended the work. */
export type IntentResult = object

export interface IntentRecord {
  readonly id: string
  readonly type: string
  readonly infos: IntentInfos
  /** Settles once. A screen that is left without saving rejects it with "cancel". */
  readonly promise: Promise<IntentResult>
  readonly isResolved: boolean
  resolve(result: IntentResult): void
  reject(reason: unknown): void
  notify(progress: unknown): void
  onProgress(listener: (progress: unknown) => void): () => void
}

export interface IntentListener {
  match(intent: IntentRecord): boolean
  /** Opens the screen that does the work, with the intent's `id` in its address. */
  handle(intent: IntentRecord): void
}

const pending = new Map<string, IntentRecord>()
const registrations = new Set<{ listener: IntentListener }>()
let lastNumber = 0

function create(type: string, infos: IntentInfos = {}): IntentRecord {
  const id = `i${++lastNumber}`
  const bus = createEventBus<{ progress: [progress: unknown] }>()
  let settle: Pick<IntentRecord, 'resolve' | 'reject'>
  let isResolved = false

  const promise = new Promise<IntentResult>((resolve, reject) => (settle = { resolve, reject }))
  // Being cancelled is an ordinary end, and not every asking screen waits for the result.
  promise.catch(() => undefined)

  const intent: IntentRecord = {
    id,
    type,
    infos,
    promise,
    get isResolved() {
      return isResolved
    },
    resolve(result) {
      if (pending.delete(id)) isResolved = true
      settle.resolve(result)
    },
    reject(reason) {
      pending.delete(id)
      settle.reject(reason)
    },
    notify(progress) {
      if (pending.has(id)) bus.emit('progress', progress)
    },
    onProgress: (listener) => bus.on('progress', listener),
  }
  pending.set(id, intent)
  return intent
}

/** Lets one screen ask another for a piece of work, such as a repair order from a checklist, and get the result. */
export const quivoraIntent = {
  create,

  /** Gives the intent to the first listener that matches it. False when there is none; it then stays pending. */
  handle(intent: IntentRecord): boolean {
    const taker = [...registrations].find(({ listener }) => listener.match(intent))
    taker?.listener.handle(intent)
    return taker !== undefined
  },

  /** Whether some screen does this kind of work. What nobody would take is not offered. */
  canHandle(type: string): boolean {
    const probe = create(type)
    probe.reject('cancel')
    return [...registrations].some(({ listener }) => listener.match(probe))
  },

  /** Returns the function that removes the listener. */
  addListener(listener: IntentListener): () => void {
    const registration = { listener }
    registrations.add(registration)
    return () => void registrations.delete(registration)
  },

  /** Nothing once the intent has settled. */
  get(id: string): IntentRecord | undefined {
    return pending.get(id)
  },
}
