const KILOBYTE = 1024
const MEGABYTE = 1024 * KILOBYTE
const GIGABYTE = 1024 * MEGABYTE

/** A count in whole thousands ("12k") or millions ("2M"), always cut downwards. */
export function countShort(count: number): string {
  if (count > 1_000_000) return `${Math.floor(count / 1_000_000)}M`
  return count > 1000 ? `${Math.floor(count / 1000)}k` : String(count)
}

export function getSize(bytes: number): string {
  if (bytes > GIGABYTE) return `${Math.floor(bytes / GIGABYTE)}GB`
  if (bytes > MEGABYTE) return `${Math.floor(bytes / MEGABYTE)}MB`
  return bytes > KILOBYTE ? `${Math.floor(bytes / KILOBYTE)}kB` : `${bytes}B`
}
