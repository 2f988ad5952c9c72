import { BLACK, luminance, parseHex, toHex, WHITE, type Rgb } from '@/lib/color/rgb'

/** The darkest neutral that accent text stands on (`--color-surface-muted`). */
const MUTED_SURFACE: Rgb = [236, 238, 242]
const READABLE = 4.5

export interface AccentPalette {
  /** The colour itself, for fills. */
  accent: string
  pressed: string
  /** White or black, whichever can be read on the fill. */
  onAccent: string
  /** The colour, darkened as far as text on a light surface needs. */
  text: string
  /** A light tint, behind `text`. */
  soft: string
}

const mix = (color: Rgb, other: Rgb, share: number): Rgb =>
  color.map((part, index) => Math.round(part + ((other[index] ?? 0) - part) * share))

function contrast(one: Rgb, other: Rgb): number {
  const ratio = (luminance(one) + 0.05) / (luminance(other) + 0.05)
  return Math.max(ratio, 1 / ratio)
}

function darkenUntilReadable(color: Rgb, backgrounds: Rgb[]): Rgb {
  const isReadable = backgrounds.every((background) => contrast(color, background) >= READABLE)
  return isReadable ? color : darkenUntilReadable(mix(color, BLACK, 0.04), backgrounds)
}

/** The shades that make any colour (3 or 6 hex digits, "#" optional) usable at WCAG AA contrast. */
export function accentPalette(color: string): AccentPalette | undefined {
  const accent = parseHex(color)
  if (!accent) return undefined
  const carriesWhite = contrast(accent, WHITE) >= READABLE
  const soft = mix(accent, WHITE, 0.88)
  return {
    accent: toHex(accent),
    // Away from the label's colour, so that pressing never costs contrast.
    pressed: toHex(carriesWhite ? mix(accent, BLACK, 0.12) : mix(accent, WHITE, 0.2)),
    onAccent: toHex(carriesWhite ? WHITE : BLACK),
    text: toHex(darkenUntilReadable(accent, [soft, MUTED_SURFACE])),
    soft: toHex(soft),
  }
}

/** The accent tokens for a colour, to be bound as the `style` of an element. Empty when it is not hex. */
export function accentVariables(color: string): Record<string, string> {
  const palette = accentPalette(color)
  if (!palette) return {}
  return {
    '--color-accent': palette.accent,
    '--color-accent-pressed': palette.pressed,
    '--color-on-accent': palette.onAccent,
    '--color-accent-text': palette.text,
    '--color-accent-soft': palette.soft,
  }
}

/** Gives the whole app this accent. A colour that is not hex changes nothing. */
export function applyAccent(color: string): void {
  for (const [name, value] of Object.entries(accentVariables(color))) {
    document.documentElement.style.setProperty(name, value)
  }
}
