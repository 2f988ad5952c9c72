/*
 * Plays a phone to the NFC listener: the mocks keep the callbacks that it registers, and the tests
 * call these as a touched tag or an opened link would. The listener is started once for the whole
 * suite, so listeners of "scanned" are added in an effect scope that is stopped before the test
 * ends. Results show in the router, the history and the memory of tags.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { appLock } from '@/lib/appLock'
import { onInit } from '@/platform/onInit'
import { openedAddresses } from '@/platform/openedAddresses'
import { barcodeScanner } from '@/platform/tags/barcodeScanner'
import type { NfcTag } from '@/platform/tags/nfc'
import { nfcListener } from './nfcListener'

/**
 * vi.mock is moved above the imports, so what its factory uses has to be hoisted too.
 */
const phone = vi.hoisted(() => ({
  readers: [] as ((tag: NfcTag) => void)[],
  openers: [] as ((address: string) => void)[],
}))

vi.mock('@/platform/tags/nfc', () => ({
  nfc: {
    isAvailable: true,
    isEnabled: () => Promise.resolve(true),
    listen(reader: (tag: NfcTag) => void) {
      phone.readers.push(reader)
      return () => undefined
    },
  },
}))

/**
 * The character ahead of the host matters: identifyTag looks for the host from the second
 * character on, and would take this for a plain tag without it.
 */
const touch = (code: string) =>
  phone.readers.forEach((read) =>
    read({ id: [1], ndefMessage: [{ type: 'U', payload: `\u0004tag.vessup.example/${code}` }] }),
  )

const expectAddress = (address: string) =>
  vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe(address))

beforeAll(async () => {
  router.addRoute({ path: '/:any(.*)', component: {} })
  vi.spyOn(openedAddresses, 'listen').mockImplementation((opener) => void phone.openers.push(opener))
  nfcListener.start()
  onInit.initDone()
  // The listener asks for addresses only after it has asked for reads, so this ends its start-up.
  await vi.waitFor(() => expect(phone.openers).toHaveLength(1))
})

beforeEach(async () => {
  userCore.setLoggedIn()
  await router.push('/tasks')
})

describe('nfcListener', () => {
  it('opens and remembers a tag, unless a screen claims the read', async () => {
    const [screen, laterListener] = [effectScope(), vi.fn()]
    screen.run(() => {
      nfcListener.on('scanned', (event) => event.preventDefault())
      nfcListener.on('scanned', laterListener)
    })
    touch('CLAIMED')
    screen.stop()
    // Preventing the default does not keep the event from later listeners, only the tag from being
    // remembered and opened.
    expect(laterListener.mock.calls).toMatchObject([[{}, { nfcID: '1', smartTagID: '\u0004CLAIMED' }]])
    expect(nfcListener.getScannedTag('vessup', '\u0004CLAIMED')).toBeNull()

    touch('ABC')
    await expectAddress('/mobileTag/vessup/code/%04ABC')
    expect(nfcListener.getScannedTag('vessup', '\u0004ABC')?.tag.id).toEqual([1])
  })

  it('keeps a tag that is read before the login for after it', () => {
    userCore.setLoggedOut()
    const push = vi.spyOn(router, 'push')
    touch('EARLY')
    expect(appHistory.getStartupUrl()).toBe('/mobileTag/vessup/code/%04EARLY')
    expect(push).not.toHaveBeenCalled()
  })

  it('lets nobody but whoever unlocks the app act with a tag, and only with the latest', () => {
    const screen = effectScope()
    const listener = vi.fn()
    screen.run(() => nfcListener.on('scanned', listener))
    appLock.set(true)
    touch('ROOM1')
    touch('ROOM2')
    expect(listener).not.toHaveBeenCalled()
    // Both reads have waited for this, but ROOM1 is no longer the held tag and is dropped. The
    // scope must last until here to hear of ROOM2.
    appLock.set(false)
    screen.stop()
    expect(listener.mock.calls).toMatchObject([[{}, { smartTagID: '\u0004ROOM2' }]])
  })

  it('opens the link of a smart tag with the home screen behind it', async () => {
    phone.openers[0]?.('https://tag.vessup.example/A%20B')
    await expectAddress('/mobileTag/vessup/code/A%20B')
    expect(appHistory.get(-1)).toBe('/home')
  })

  it('scans until it sees a smart tag, and fails instead of waiting where tags cannot be written', async () => {
    vi.spyOn(barcodeScanner, 'scan')
      .mockResolvedValueOnce({ format: 'EAN_13', text: '4006381333931' })
      .mockResolvedValueOnce({ format: 'QR_CODE', text: 'tag.vessup.example/ABC' })
    const onCode = vi.fn()

    // The first scan holds no smart tag and leads to a second. The code is reported before the
    // write, hence one call despite the rejection.
    await expect(nfcListener.copyFromQR(onCode)).rejects.toThrow('No NFC writer available')
    expect(onCode.mock.calls).toEqual([['ABC']])
  })
})
