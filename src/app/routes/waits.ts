import type { RouteLocationNormalized } from 'vue-router'
import { loginProcess } from '@/core/session/loginProcess'
import { userSettings } from '@/core/settings/userSettings'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import type { Wait } from './screen'

const WAITS: Record<Wait, () => Promise<unknown>> = {
  loginProcess,
  userSettings: userSettings.load,
  zubGlobals: () => zubGlobals.promise,
}

/** The previous screen stays on show meanwhile. None of the waits ever fails. */
export async function awaitWaits({ meta }: RouteLocationNormalized): Promise<void> {
  await Promise.all((meta.waits ?? []).map((wait) => WAITS[wait]()))
}
