import { BLACK, luminance, parseHex, toHex, type Rgb } from '@/lib/color/rgb'
import { measure, reshade, withLuminance } from '@/lib/color/shades'

export interface ChipStyle {
  color: string
  background: string
}

type GroupColor = string | { color?: string | null } | null | undefined

function parse(input: GroupColor): Rgb {
  return parseHex((typeof input === 'string' ? input : input?.color) ?? '') ?? BLACK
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
