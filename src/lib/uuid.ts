/*
 * Joins five groups of random hexadecimal digits with hyphens, 36 characters in all.
 */
import { randomText } from './random'

export const uuid = {
  generate: (): string => [8, 4, 4, 4, 12].map((length) => randomText('0123456789abcdef', length)).join('-'),
}
