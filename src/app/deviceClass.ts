import type { DeviceInfo } from '@/platform/device'

/** The body classes by which the zubs' own style sheets tell devices apart. */
export function deviceClasses(userAgent: string, device?: Pick<DeviceInfo, 'platform' | 'model'>): string[] {
  if (/android/i.test(userAgent)) return ['android']
  if (/iphone/i.test(userAgent)) return ['ios', 'iphone']
  if (/ipad/i.test(userAgent)) return ['ios', 'ipad']
  if (device?.platform === 'Android') return ['android']
  if (device?.model.includes('iPhone')) return ['ios', 'iphone']
  return device?.model.includes('iPad') ? ['ios', 'ipad'] : ['otherDevice']
}
