/*
 * Drives `localeLoader` against catalogues whose loads end only when a test says so. Each load
 * leaves its two outcomes in `downloads` under its id, and a test settles them in the order it
 * needs. The loader keeps its state between tests, so `en_US` is made active again before each
 * one.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { localeLoader } from './localeLoader'
import { createLocaleRecord } from './localeRecord'

const downloads = vi.hoisted(() => new Map<string, { finish: () => void; fail: () => void }>())

vi.mock('virtual:catalogues', () => {
  const download = (id: string) =>
    new Promise((resolve, reject) => {
      downloads.set(id, {
        finish: () => resolve({ default: createLocaleRecord(id, () => 0, {}, `${id}-tag`) }),
        fail: () => reject(new Error('offline')),
      })
    })
  return { catalogues: new Map(['en_US', 'de_DE', 'it_IT'].map((id) => [id, () => download(id)])) }
})

/**
 * `activate` starts the load before its first `await`, so the entry is there when `finish` looks
 * for it. For the active id nothing is loaded, and finishing an old, settled load does nothing.
 */
function activateAndFinish(id: string) {
  const activation = localeLoader.activate(id)
  downloads.get(id)?.finish()
  return activation
}

beforeEach(() => activateAndFinish('en_US'))

it('loads nothing for an id outside the table', async () => {
  expect(localeLoader.has('../evil')).toBe(false)
  await expect(localeLoader.activate('../evil')).rejects.toThrow('no catalogue')
})

it('keeps the language after a failed load, and can try again', async () => {
  const activation = localeLoader.activate('de_DE')
  downloads.get('de_DE')?.fail()
  await expect(activation).rejects.toThrow('offline')
  expect(localeLoader.activeId()).toBe('en_US')

  expect(await activateAndFinish('de_DE')).toBe(true)
  expect(document.documentElement.lang).toBe('de_DE-tag')
})

// With `en_US`, already in use, the second call loads nothing and still calls off `de_DE`, because
// the choice is counted before the active id is compared.
it.each(['it_IT', 'en_US'])('lets the later choice of %s win over a slow load', async (later) => {
  const slow = localeLoader.activate('de_DE')
  await activateAndFinish(later)
  downloads.get('de_DE')?.finish()
  expect(await slow).toBe(false)
  expect(localeLoader.activeId()).toBe(later)
})
