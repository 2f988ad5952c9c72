import type { RouteLocationNormalized } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { autoLogin } from '@/core/session/autoLogin'
import { loginProcess } from '@/core/session/loginProcess'
import { userCore } from '@/core/session/userCore'
import { userSettings } from '@/core/settings/userSettings'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { onInit } from '@/platform/onInit'
import type { Wait } from './screen'

const WAITS: Record<Wait, (address: string) => Promise<unknown>> = {
  autoLogin: () => new Promise((resolve) => onInit.ready(() => resolve(autoLogin.run()))),
  loginProcess(address) {
    // The login leads on to the start-up address, which must not be that of an earlier wish.
    if (!userCore.isLoggedIn()) appHistory.setStartupUrl(address)
    return loginProcess()
  },
  userSettings: userSettings.load,
  zubGlobals: () => zubGlobals.promise,
}

/** The previous screen stays on show meanwhile. None of the waits ever fails. */
export async function awaitWaits({ meta, fullPath }: RouteLocationNormalized): Promise<void> {
  await Promise.all((meta.waits ?? []).map((wait) => WAITS[wait](fullPath)))
}
