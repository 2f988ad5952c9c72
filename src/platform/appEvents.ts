import { createEventBus, type EventBus } from '@/lib/eventBus'
import { hasPlugin, unawaited } from './bridge'

interface LifeEvents {
  pause: []
  resume: []
  /** The phone's back key. The platform does nothing on it by itself. */
  backbutton: []
  menubutton: []
}

interface AppAdapter {
  connect(): void
  exitApp(): void
}

const bus = createEventBus<LifeEvents>()

const phone: AppAdapter = {
  connect() {
    document.addEventListener('menubutton', () => bus.emit('menubutton'))
    unawaited(
      import('@capacitor/app').then(({ App }) =>
        Promise.all([
          App.addListener('pause', () => bus.emit('pause')),
          App.addListener('resume', () => bus.emit('resume')),
          App.addListener('backButton', () => bus.emit('backbutton')),
        ]),
      ),
    )
  },
  exitApp: () => unawaited(import('@capacitor/app').then(({ App }) => App.exitApp())),
}

const browser: AppAdapter = {
  connect() {
    document.addEventListener('visibilitychange', () => bus.emit(document.hidden ? 'pause' : 'resume'))
  },
  // A page cannot close itself.
  exitApp: () => undefined,
}

const adapter = hasPlugin('App') ? phone : browser
let isConnected = false

const on: EventBus<LifeEvents>['on'] = (name, handler) => {
  if (!isConnected) adapter.connect()
  isConnected = true
  return bus.on(name, handler)
}

/** The app's life on the phone and its hardware keys. A subscription made in a component ends with it. */
export const appEvents = { on, exitApp: () => adapter.exitApp() }
