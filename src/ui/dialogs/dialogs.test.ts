/*
 * Drives the module-wide dialog stack with empty components and a simulated back event, then reads
 * the stack or a dialog's result. The cases cover who receives back, vetoes, forced endings,
 * leaving a screen and the order of ranks. The stack outlives a case, so it is emptied after each.
 */
import { afterEach, expect, it } from 'vitest'
import { Cancellable } from '@/lib/eventBus'
import { rootBus } from '@/lib/rootBus'
import { DialogDismissed, unlessDismissed } from './DialogDismissed'
import { dialogs, type DialogOptions } from './dialogs'

const open = (options?: DialogOptions) => dialogs.open((_props: object) => null, {}, options)

/**
 * The listener in dialogs.ts prevents the event whenever a dialog is on show, even one that stays
 * open, so 'taken' does not mean that anything closed.
 */
function pressBack(): 'taken' | 'passed on' {
  const event = new Cancellable()
  rootBus.emit('beforeGoBack', event, { curUrl: '/tasks', prevUrl: '/home' })
  return event.defaultPrevented ? 'taken' : 'passed on'
}

// Without force, a persistent or vetoing dialog would stay on for the next case.
afterEach(() => dialogs.dismissAll('cancel', { force: true }))

it('gives back to the topmost dialog only, and to the screen once none is left', async () => {
  const [lower, upper] = [open(), open()]

  expect(pressBack()).toBe('taken')
  await expect(upper.result).rejects.toEqual(new DialogDismissed('backPressed'))
  expect(dialogs.stack).toEqual([lower])

  lower.close('kept')
  // The dialog is already gone, so this cannot change the settled result.
  lower.dismiss()
  await expect(lower.result).resolves.toBe('kept')
  expect(pressBack()).toBe('passed on')
})

it('stays open while a listener vetoes, and tells it the kind of closing', async () => {
  const dialog = open()
  dialog.onBeforeClose((event, kind) => {
    if (kind === 'dismiss') event.preventDefault()
  })

  expect(pressBack()).toBe('taken')
  expect(dialog.dismiss()).toBe(false)
  expect(dialog.close(7)).toBe(true)
  await expect(dialog.result).resolves.toBe(7)
})

it('ends persistent and guarded dialogs only by force', () => {
  const persistent = open({ persistent: true })
  expect(pressBack()).toBe('taken')
  const guarded = open()
  guarded.onBeforeClose((event) => event.preventDefault())
  open()

  dialogs.dismissAll()
  expect(dialogs.stack).toEqual([persistent, guarded])
  dialogs.dismissAll('logout', { force: true })
  expect(dialogs.stack).toEqual([])
})

it('ends a screen’s dialogs with it, but not one of the app nor what was opened from that', () => {
  open().onBeforeClose((event) => event.preventDefault())
  const staying = [open({ persistent: true }), open()]
  dialogs.dismissWithScreen()
  expect(dialogs.stack).toEqual(staying)
})

it('lets what opens under the lock wait, and the lock itself for what its requests need', () => {
  const before = open()
  const lock = open({ rank: 'lock', persistent: true })
  // Both rank below the lock and wait; newPin has the lock's own rank and is shown at once.
  const [late, ofScreen] = [open({ outlivesScreen: true }), open()]
  const newPin = open({ rank: 'lock' })
  expect(dialogs.stack).toEqual([before, lock, newPin])
  ofScreen.dismiss()
  newPin.close('1234')

  const login = open({ rank: 'session' })
  const nextLock = open({ rank: 'lock' })
  // The session dialog still outranks both waiting ones. Once it closes, nextLock enters first and
  // holds late back until it closes too.
  lock.close('1234')
  expect(dialogs.stack).toEqual([before, login])
  login.close(undefined)
  expect(dialogs.stack).toEqual([before, nextLock])
  nextLock.close('1234')
  expect(dialogs.stack).toEqual([before, late])
})

it('ends what a screen has opened under the lock with that screen', () => {
  const lock = open({ rank: 'lock', persistent: true })
  open()
  const staying = open({ outlivesScreen: true })
  // The persistent lock keeps the stack as it is; of the two waiting, only the one opened before
  // the dialog that stays is ended.
  dialogs.dismissWithScreen()
  lock.close('1234')
  expect(dialogs.stack).toEqual([staying])
})

it('tells a dismissal from a failure', async () => {
  const dialog = open()
  dialog.dismiss()
  await expect(unlessDismissed(dialog)).resolves.toBeUndefined()
  await expect(unlessDismissed({ result: Promise.reject(new Error('broken')) })).rejects.toThrow('broken')
})
