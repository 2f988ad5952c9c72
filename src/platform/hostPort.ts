interface HostMessagePort {
  postMessage(text: string): void
}

declare global {
  interface Window {
    /** Put on the window, before the page's scripts run, by a native app that embeds the client. */
    nativeHost?: HostMessagePort
  }
}

/** The line to a native host app: JSON text goes out through its port and comes back as document events. */
export const hostPort = {
  isAvailable: window.nativeHost !== undefined,

  post(text: string): void {
    if (!window.nativeHost) throw new Error('No native host available')
    window.nativeHost.postMessage(text)
  },

  /** The host's events have no sender window and no origin. What a frame or another site sends is dropped. */
  listen(listener: (data: unknown) => void): void {
    document.addEventListener('message', (event) => {
      if (!(event instanceof MessageEvent)) return
      const isOwnWindow = event.source === null || event.source === window
      const isOwnOrigin = event.origin === '' || event.origin === location.origin
      if (isOwnWindow && isOwnOrigin) listener(event.data)
    })
  },
}
