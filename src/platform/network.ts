import { appEvents } from './appEvents'
import { hasPlugin, unawaited } from './bridge'

interface NetworkPort {
  /**
   * Reports whether the device has a network: now, at each change and at each return to the foreground, for
   * the rest of the app's life. The same state may be reported twice in a row.
   */
  watch(listener: (isOnline: boolean) => void): void
}

const phone: NetworkPort = {
  watch(listener) {
    const plugin = import('@capacitor/network')
    const report = ({ connected }: { connected: boolean }) => listener(connected)
    const ask = () => unawaited(plugin.then(({ Network }) => Network.getStatus()).then(report))

    unawaited(plugin.then(({ Network }) => Network.addListener('networkStatusChange', report)))
    appEvents.on('resume', ask)
    ask()
  },
}

const browser: NetworkPort = {
  watch(listener) {
    const report = () => listener(navigator.onLine)
    window.addEventListener('online', report)
    window.addEventListener('offline', report)
    appEvents.on('resume', report)
    report()
  },
}

export const network = hasPlugin('Network') ? phone : browser
