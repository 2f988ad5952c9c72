/*
 * Checks which hint wins: Android before iPad in one user agent, letter case ignored, and the
 * device's model where the agent names none.
 */
import { expect, it } from 'vitest'
import { deviceClasses } from './deviceClass'

it.each([
  ['iPad; Android 14', undefined, 'android'],
  ['IPHONE', undefined, 'ios iphone'],
  ['Macintosh', { platform: 'iOS', model: 'iPad13,1' }, 'ios ipad'],
  ['Macintosh', undefined, 'otherDevice'],
] as const)('%s with %j is "%s"', (userAgent, device, classes) => {
  expect(deviceClasses(userAgent, device).join(' ')).toBe(classes)
})
