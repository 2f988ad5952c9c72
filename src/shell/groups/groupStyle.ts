import { BLACK, luminance, parseHex, toHex, WHITE, type Rgb } from '@/lib/color/rgb'

export interface ChipStyle {
  color: string
  background: string
}

type GroupColor = string | { color?: string | null } | null | undefined

function parse(input: GroupColor): Rgb {
  return parseHex((typeof input === 'string' ? input : input?.color) ?? '') ?? BLACK
}

function measure(rgb: Rgb) {
  const [min, max] = [Math.min(...rgb) / 255, Math.max(...rgb) / 255]
  const lightness = (min + max) / 2
  const chroma = max - min
  return { lightness, chroma, saturation: chroma && chroma / (1 - Math.abs(min + max - 1)) }
}

/** The same hue at another HSL saturation and lightness. */
function reshade(rgb: Rgb, saturation: number, lightness: number): Rgb {
  const old = measure(rgb)
  const scale = old.chroma && (saturation * (1 - Math.abs(2 * lightness - 1))) / old.chroma
  return rgb.map((channel) => (lightness + (channel / 255 - old.lightness) * scale) * 255)
}

/** Mixes in white or black until the relative luminance is `target`. */
function withLuminance(rgb: Rgb, target: number): Rgb {
  let [darker, lighter] = luminance(rgb) > target ? [BLACK, rgb] : [rgb, WHITE]
  for (let halvings = 0; halvings < 12; halvings++) {
    const middle = darker.map((channel, index) => (channel + (lighter[index] ?? channel)) / 2)
    if (luminance(middle) > target) lighter = middle
    else darker = middle
  }
  return darker
}

/** Dark text on a pale ground, both in the group's hue. */
export function groupStyle(color: GroupColor): ChipStyle {
  const rgb = parse(color)
  const { saturation, lightness } = measure(rgb)
  return {
    color: toHex(reshade(rgb, saturation, Math.min(lightness, 0.3))),
    background: toHex(reshade(rgb, saturation < 0.25 ? saturation : Math.max(saturation, 0.7), 0.9)),
  }
}

/** A softer pair that keeps more of the colour; too faint for text. */
export function groupStyleOrig(color: GroupColor): ChipStyle {
  const rgb = parse(color)
  return { color: toHex(withLuminance(rgb, 0.6)), background: toHex(withLuminance(rgb, 0.85)) }
}

/** Darkens the text where it would fall short of AA contrast, as yellows, greens and cyans do. */
export function legible({ color, background }: ChipStyle): ChipStyle {
  const brightest = (luminance(parse(background)) + 0.05) / 4.6 - 0.05
  const text = parse(color)
  return { color: luminance(text) > brightest ? toHex(withLuminance(text, brightest)) : color, background }
}
