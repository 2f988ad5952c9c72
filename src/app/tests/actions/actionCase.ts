import { defineComponent, h, type Component } from 'vue'

/** Something that a member does, from the tap to the request. */
export interface ActionCase {
  screen: Component
  props?: object
  address?: string
  route?: string
  answers?: Record<string, object>
  /** The control, and what is chosen from its menu. */
  taps: [control: string, entry?: string]
}

export interface AskingCase extends ActionCase {
  /** What each answer to the question sends. Every other one, and Back, has to send nothing. */
  sends: Record<string, object>
  /** Where the member is led once it is done, if they are still there. */
  leadsTo?: string
  /** What tells after a lost answer whether it has arrived, and its answer if it has: by default that there is no such item. */
  look?: { path: string; ifDone?: object }
}

/** A button of its own for what only a large screen shows. `setup` gives what a tap on it does. */
export function onTap(setup: () => () => unknown): Pick<ActionCase, 'screen' | 'taps'> {
  const screen = defineComponent(() => {
    const onClick = setup()
    return () => h('button', { onClick }, 'Go')
  })
  return { screen, taps: ['Go'] }
}
