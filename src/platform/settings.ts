/** Reads a build setting. Each is described, with its default, in `.env`. */
export function setting(name: `VITE_${string}`): string {
  const value: unknown = import.meta.env[name]
  return typeof value === 'string' ? value : ''
}
