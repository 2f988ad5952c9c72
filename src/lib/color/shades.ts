import { BLACK, luminance, parseColor, toHex, WHITE, type Rgb } from './rgb'

/** The HSL lightness and saturation, from 0 to 1. */
export function measure(rgb: Rgb) {
  const [min, max] = [Math.min(...rgb) / 255, Math.max(...rgb) / 255]
  const lightness = (min + max) / 2
  const chroma = max - min
  return { lightness, chroma, saturation: chroma && chroma / (1 - Math.abs(min + max - 1)) }
}

/** The same hue at another HSL saturation and lightness. */
export function reshade(rgb: Rgb, saturation: number, lightness: number): Rgb {
  const old = measure(rgb)
  const scale = old.chroma && (saturation * (1 - Math.abs(2 * lightness - 1))) / old.chroma
  return rgb.map((channel) => (lightness + (channel / 255 - old.lightness) * scale) * 255)
}

/** Mixes in white or black until the relative luminance is `target`. */
export function withLuminance(rgb: Rgb, target: number): Rgb {
  let [darker, lighter] = luminance(rgb) > target ? [BLACK, rgb] : [rgb, WHITE]
  for (let halvings = 0; halvings < 12; halvings++) {
    const middle = darker.map((channel, index) => (channel + (lighter[index] ?? channel)) / 2)
    if (luminance(middle) > target) lighter = middle
    else darker = middle
  }
  return darker
}

/** At 3:1 against white, a shape can be made out. */
const BRIGHTEST_EDGE = 1.05 / 3 - 0.05

/** What sets a pale fill off from white: its own hue, as dark as that takes. Any other colour is its own edge. */
export function edgeOf(fill: string): string {
  const rgb = parseColor(fill)
  if (!rgb || luminance(rgb) <= BRIGHTEST_EDGE) return fill
  const { saturation, lightness } = measure(rgb)
  // Pale colours may be as saturated as can be, without looking it.
  const shadeOf = (level: number) => reshade(rgb, Math.min(saturation, 0.55), level)
  let level = lightness
  while (luminance(shadeOf(level)) > BRIGHTEST_EDGE) level -= 0.02
  return toHex(shadeOf(level))
}
