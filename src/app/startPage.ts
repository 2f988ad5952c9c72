import { rootBus } from '@/lib/rootBus'
import { appEvents } from '@/platform/appEvents'
import { appOS } from '@/platform/build'
import { getDeviceInfo } from '@/platform/device'
import { onInit } from '@/platform/onInit'
import { hideSplashScreen, styleStatusBar } from '@/platform/systemBars'
import { deviceClasses } from './deviceClass'

/** Fits the page to the device, and tells the screens each time the app comes back to the foreground. */
export function startPage(): void {
  hideSplashScreen()
  onInit.ready(() => {
    document.body.classList.add(...deviceClasses(navigator.userAgent, getDeviceInfo()))
    document.body.classList.toggle('browser', appOS === 'browserapp')
    styleStatusBar()
    appEvents.on('resume', () => {
      styleStatusBar()
      rootBus.emit('readAnew')
    })
  })
}
