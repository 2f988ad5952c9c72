import { BLACK, parseColor, parseHex, toHex, type Rgb } from './rgb'

/** Lenient: everything but the hex digits is dropped, and so is an alpha value. */
const hexChannels = (color: string): Rgb => parseHex(color.replace(/[^\da-f]/gi, '').slice(0, 6)) ?? BLACK

/** A hex colour made lighter (factor above 0) or darker (below 0). */
export function ColorLuminance(color: string, factor = 0): string {
  return toHex(hexChannels(color).map((value) => Math.min(Math.max(value + value * factor, 0), 255)))
}

export function lightOrDark(color: string): 'light' | 'dark' {
  const [red = 0, green = 0, blue = 0] = parseColor(color) ?? hexChannels(color)
  return Math.sqrt(0.299 * red ** 2 + 0.587 * green ** 2 + 0.114 * blue ** 2) > 135 ? 'light' : 'dark'
}
