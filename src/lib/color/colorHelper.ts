/**
 * Turns a six-digit hex colour into rounded HSL numbers and writes these as CSS text.
 */
export interface Hsl {
  /** Degrees. */
  h: number
  /** Percent, like `l`. */
  s: number
  l: number
}

/** Six hex digits, with or without "#". */
export function convertHexToHsl(color: string): Hsl {
  const hex = color.replace('#', '')
  const channel = (start: number) => parseInt(hex.slice(start, start + 2), 16) / 255
  const [r, g, b] = [channel(0), channel(2), channel(4)]
  const max = Math.max(r, g, b)
  const spread = max - Math.min(r, g, b)
  const lightness = max - spread / 2
  // Grey has no hue, and black or white would make the saturation below 0 / 0.
  if (spread === 0) return { h: 0, s: 0, l: Math.round(lightness * 100) }

  // The hue in sixths of the circle. For #cc3366 it is -1/3, which adding 6 turns into 5 2/3, or
  // 340 degrees.
  const sixths =
    max === r ? ((g - b) / spread + 6) % 6 : max === g ? (b - r) / spread + 2 : (r - g) / spread + 4
  return {
    h: Math.round(sixths * 60),
    s: Math.round((spread / (1 - Math.abs(2 * lightness - 1))) * 100),
    l: Math.round(lightness * 100),
  }
}

export function hslObjToString({ h, s, l }: Hsl): string {
  return `hsl(${h}, ${s}%, ${l}%)`
}
