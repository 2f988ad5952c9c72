export interface DemoOptions {
  /** About how many members the hotels have. */
  members: number
  /** About how many items to seed; 0 for the hand-written ones only. */
  items: number
  /** The password of every demo login. */
  password: string
  /** Whether members without a phone answer in chats, so that one person sees a chat at work. */
  colleaguesAnswer?: boolean
  /** For how many milliseconds each request to the API is on its way. */
  latency?: number
  /** Whether answers come in the rarer of the forms that the server may choose. */
  inOtherForms?: boolean
}

/** One running demo: its options, and the key under which each area keeps its own data. */
export interface Demo {
  readonly options: DemoOptions
}

export function optionsFromEnvironment(): DemoOptions {
  const { DEMO_MEMBERS = '50', DEMO_ITEMS = '0', DEMO_PASSWORD = 'demo' } = process.env
  return { members: Number(DEMO_MEMBERS), items: Number(DEMO_ITEMS), password: DEMO_PASSWORD }
}

/**
 * An area's data, seeded when a demo first asks for it:
 *
 *     export const tasksOf = defineState((demo) => seedTasks(hotelOf(demo)))
 */
export function defineState<State extends object>(seed: (demo: Demo) => State): (demo: Demo) => State {
  const states = new WeakMap<Demo, State>()
  return (demo) => {
    const state = states.get(demo) ?? seed(demo)
    states.set(demo, state)
    return state
  }
}
