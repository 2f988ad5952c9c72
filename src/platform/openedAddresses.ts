import { createEventBus } from '@/lib/eventBus'
import { hasPlugin, unawaited } from './bridge'

const handledKey = 'handledLaunchAddress'
const bus = createEventBus<{ opened: [address: string] }>()
let launchAddress: Promise<string | undefined> | undefined

async function connect(): Promise<string | undefined> {
  const { App } = await import('@capacitor/app')
  const address = (await App.getLaunchUrl())?.url

  // The phone keeps naming the launch address after the page has reloaded, as it does at logout.
  const isFresh = address !== undefined && sessionStorage.getItem(handledKey) !== address
  if (isFresh) sessionStorage.setItem(handledKey, address)

  // It also repeats that address to the first listener.
  let echo = isFresh ? address : undefined
  await App.addListener('appUrlOpen', ({ url }) => {
    if (url !== echo) bus.emit('opened', url)
    echo = undefined
  })
  return isFresh ? address : undefined
}

/** Addresses that the phone opens the app with: its custom scheme, web links and links on NFC tags. */
export const openedAddresses = {
  /** Every listener is given the address that started the app, if any, and then each later one. */
  listen(listener: (address: string) => void): void {
    if (!hasPlugin('App')) return
    bus.on('opened', listener)
    launchAddress ??= connect()
    unawaited(
      launchAddress.then((address) => {
        if (address) listener(address)
      }),
    )
  },
}
