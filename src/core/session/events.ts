import { rootBus } from '@/lib/rootBus'

/** The banner that asks members to switch to another app: the standard one, or one with its own text. */
export type AnnoyBanner = true | { text: string; link: string }

export type ProgressStep = { set: number } | { add: number }

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** A session is active: requests now carry its headers. */
    authComplete: []
    loginProgress: [step: ProgressStep]
    /** The zubs and the member are in place. Raised again whenever they have been assembled anew. */
    loginComplete: [result: { isCache: boolean }]
    /** The automatic login has failed; the reason is empty when there was no session to resume. */
    loginFailed: [failure: { reason: string }]
    /** The automatic login waits for the member to confirm something. */
    loginInterupt: []
    /** Raised by the screens on which the member does so. */
    importantSettingsComplete: []
    annoyBannerVisible: [banner: AnnoyBanner]
    logoutProcess: []
    logoutComplete: []
    newUserLoaded: [userID: number]
  }
}

export function reportProgress(step: ProgressStep): void {
  rootBus.emit('loginProgress', step)
}
