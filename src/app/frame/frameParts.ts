import { shallowRef } from 'vue'
import type * as Parts from './parts'

/** What surrounds a member's screens. Visitors, who see only the login, do without its code. */
export const frameParts = shallowRef<typeof Parts>()

export async function loadFrame(): Promise<void> {
  frameParts.value ??= await import('./parts')
}
