/**
 * Shades hex colours and tells light ones from dark ones, both by way of three numeric channels.
 * Only the light or dark test reads the rgb notation too.
 */
type Channels = [red: number, green: number, blue: number]

function hexChannels(color: string): Channels {
  const digits = color.replace(/[^\da-f]/gi, '')
  // Short forms have each digit doubled, so `abc` becomes `aabbcc`.
  const six = digits.length < 6 ? digits.replace(/./g, '$&$&') : digits
  // Missing digits parse to NaN, which counts as 0.
  const channel = (at: number) => parseInt(six.slice(at, at + 2), 16) || 0
  return [channel(0), channel(2), channel(4)]
}

function channelsOf(color: string): Channels {
  const rgb = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/.exec(color)
  return rgb ? [Number(rgb[1]), Number(rgb[2]), Number(rgb[3])] : hexChannels(color)
}

/** A hex colour made lighter (factor above 0) or darker (below 0). */
export function ColorLuminance(color: string, factor = 0): string {
  const shade = (value: number) => Math.round(Math.min(Math.max(value + value * factor, 0), 255))
  const digits = hexChannels(color).map((value) => shade(value).toString(16).padStart(2, '0'))
  return `#${digits.join('')}`
}

export function lightOrDark(color: string): 'light' | 'dark' {
  const [red, green, blue] = channelsOf(color)
  // Green weighs most. #1f5fbf comes to about 99, so it is dark.
  return Math.sqrt(0.299 * red ** 2 + 0.587 * green ** 2 + 0.114 * blue ** 2) > 135 ? 'light' : 'dark'
}
