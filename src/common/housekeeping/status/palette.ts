export const STARTING_PALETTE: Palette = {
  open: '#f2dede',
  in_progress: '#daeeff',
  inspection_pending: '#faebcc',
  done: '#dff0d8',
  rework: '#f2dede',
  failed: '#bbbbbb',
  waiting: '#eeeeee',
  no_cleaning: '#eeeeee',
  unassigned: '#bbbbbb',
  paused: '#d1cff5',
  out_of_service: '#bbbbbb',
  out_of_order: '#bbbbbb',
}

/** Colours by work or room status. "delay" has one only when the server or the zub gives it. */
export type Palette = Readonly<Partial<Record<string, string>>>

/** Only hex, rgb and rgba notations pass: the value ends up in a style sheet. */
export function isColor(value: unknown): value is string {
  return typeof value === 'string' && /^(#([\da-f]{3}){1,2}|rgba?\([\d\s.,%]+\))$/i.test(value)
}

/** Later layers win. Without inspection a cleaned room is finished, so both look the same. */
export function buildPalette(layers: (Palette | undefined)[], isInspectionEnabled: boolean): Palette {
  const colors = layers.flatMap((layer) => Object.entries(layer ?? {})).filter(([, color]) => isColor(color))
  const palette = { ...STARTING_PALETTE, ...Object.fromEntries(colors) }
  return isInspectionEnabled ? palette : { ...palette, done: palette.inspection_pending }
}
