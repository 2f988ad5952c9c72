type Listener = (data: unknown) => void

declare global {
  interface Window {
    /** The test's side of the bridge: answers a call as `{ result }` or `{ failure }`. */
    callFakePhone(name: string, options: unknown): Promise<{ result?: unknown; failure?: PluginFailure }>
    /** Who listens in the page, by names such as "App.resume". */
    fakePhoneListeners: Map<string, Set<Listener>>
  }
}

export interface PluginFailure {
  message: string
  code?: string
}

/**
 * Runs in the page before its scripts and stands where the phone's native bridge would, so that the app's real
 * adapters and the plugins' own JavaScript are what the tests exercise. It may use nothing outside itself.
 */
export function installNativeBridge(methodsByPlugin: Record<string, string[]>): void {
  const listeners = (window.fakePhoneListeners = new Map<string, Set<Listener>>())

  async function call(name: string, options?: unknown): Promise<unknown> {
    const { result, failure } = await window.callFakePhone(name, options)
    if (failure) throw Object.assign(new Error(failure.message), failure)
    return result
  }

  Object.assign(window, {
    androidBridge: {},
    Capacitor: {
      PluginHeaders: Object.entries(methodsByPlugin).map(([name, methods]) => ({
        name,
        methods: [
          ...methods.map((method) => ({ name: method, rtype: 'promise' })),
          { name: 'addListener' },
          { name: 'removeListener' },
        ],
      })),
      convertFileSrc: (address: string) => address.replace('file://', `${location.origin}/_capacitor_file_`),
      nativePromise: (plugin: string, method: string, options: unknown) =>
        call(`${plugin}.${method}`, options),
      nativeCallback(
        plugin: string,
        method: string,
        { eventName }: { eventName: string },
        listener: Listener,
      ) {
        const name = `${plugin}.${eventName}`
        if (method === 'addListener') listeners.set(name, (listeners.get(name) ?? new Set()).add(listener))
        else listeners.get(name)?.delete(listener)
        return name
      },
    },
  })

  if (methodsByPlugin.Pushy) {
    const recorded = methodsByPlugin.Pushy.map(
      (method) => [method, (...values: unknown[]) => void call(`Pushy.${method}`, values)] as const,
    )
    Object.assign(window, {
      Pushy: {
        ...Object.fromEntries(recorded),
        register: (callback: (error: unknown, token?: unknown) => void) =>
          void call('Pushy.register').then((token) => callback(null, token), callback),
        setNotificationListener(listener: Listener) {
          listeners.set('Pushy.received', new Set([listener]))
          void call('Pushy.setNotificationListener').then((missed) => [missed].flat().forEach(listener))
        },
        setNotificationClickListener(listener: Listener) {
          listeners.set('Pushy.tapped', new Set([listener]))
          void call('Pushy.setNotificationClickListener').then((tap) => tap && listener(tap))
        },
      },
    })
  }

  // As on a phone, whoever asks for "deviceready" is told, however late they ask.
  const addEventListener = document.addEventListener.bind(document)
  document.addEventListener = (...values: Parameters<typeof addEventListener>) => {
    addEventListener(...values)
    if (values[0] === 'deviceready') setTimeout(() => document.dispatchEvent(new Event('deviceready')))
  }
}
