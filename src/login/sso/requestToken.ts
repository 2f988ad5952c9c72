import { rootBus } from '@/lib/rootBus'
import { loginStore } from '../rememberedLogin'

/** Signing on may take a second factor, but no longer than this. */
const LONGEST_SIGN_ON_MS = 10 * 60_000

async function drop(): Promise<void> {
  await loginStore.setItem('authRequestToken', null)
  await loginStore.setItem('startUpUrl', null)
}

/**
 * Whoever holds the token of a sign-on gets in without a password. It is kept for the app run in which the sign-on ends, and
 * for nobody who comes later.
 */
export const requestToken = {
  async keep(token: string): Promise<void> {
    await loginStore.setItem('authRequestToken', token)
    await loginStore.setItem('authRequestTime', Date.now())
  },

  async get(): Promise<string | null> {
    const age = Date.now() - ((await loginStore.getItem<number>('authRequestTime')) ?? 0)
    const isFresh = age >= 0 && age < LONGEST_SIGN_ON_MS
    return isFresh ? loginStore.getItem<string>('authRequestToken') : null
  },

  drop,
}

/** A start-up step: a sign-on that was given up must not let the next member in. */
export function dropSignOnsOfOthers(): void {
  rootBus.on('authComplete', () => void drop())
  rootBus.on('logoutProcess', () => void drop())
}
