import { registerPlugin } from '@capacitor/core'

/** What no published plugin offers. The native side is `tools/android/PhoneExtrasPlugin.java`. */
interface PhoneExtrasPlugin {
  getInstallFacts(): Promise<{ playStoreInstalled: boolean; installer?: string }>
  getNotificationPermission(): Promise<{ isEnabled: boolean }>
  confirm(options: { title: string; message: string; buttons: string[] }): Promise<{ position: number }>
  /** Offers the share that started the app to the plugins again, now that the page listens. */
  replayLaunchShare(): Promise<void>
}

export const PhoneExtras = registerPlugin<PhoneExtrasPlugin>('PhoneExtras')
