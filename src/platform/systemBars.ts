import type * as StatusBarModule from '@capacitor/status-bar'
import { hasPlugin, unawaited } from './bridge'
import { getDeviceInfo } from './device'

/** Only iOS needs its status bar looked after; Android takes it from the app's theme. */
function onIos(work: (plugin: typeof StatusBarModule) => Promise<void>): void {
  if (getDeviceInfo()?.platform !== 'iOS' || !hasPlugin('StatusBar')) return
  unawaited(import('@capacitor/status-bar').then(work))
}

export function hideSplashScreen(): void {
  if (!hasPlugin('SplashScreen')) return
  unawaited(import('@capacitor/splash-screen').then(({ SplashScreen }) => SplashScreen.hide()))
}

/** Dark text on white, beside the web view. For ready and each resume; the web view's own white is configured. */
export function styleStatusBar(): void {
  onIos(async ({ StatusBar, Style }) => {
    await StatusBar.setBackgroundColor({ color: '#FFFFFF' })
    await StatusBar.setStyle({ style: Style.Light })
    await StatusBar.setOverlaysWebView({ overlay: false })
    await StatusBar.show()
  })
}

let lastBodyHeight = 0

/** Makes the web view lay itself out under the status bar again, after a full-screen scanner was shown. */
export function fixStatusbar(): void {
  const mayHaveKeyboard = document.activeElement?.matches('input, textarea, [contenteditable="true"]')
  if (mayHaveKeyboard || document.body.offsetHeight === lastBodyHeight) return
  lastBodyHeight = document.body.offsetHeight
  onIos(async ({ StatusBar }) => {
    await StatusBar.setOverlaysWebView({ overlay: true })
    await StatusBar.setOverlaysWebView({ overlay: false })
  })
}

/** The full-screen video player leaves the status bar hidden. */
export function restoreStatusBarAfterVideo(): void {
  onIos(async ({ StatusBar }) => {
    await StatusBar.setOverlaysWebView({ overlay: true })
    await StatusBar.show()
    setTimeout(() => unawaited(StatusBar.setOverlaysWebView({ overlay: false })), 100)
  })
}
