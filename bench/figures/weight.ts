/*
 * Weighs what a new phone downloads, in gzipped size. A listener gathers the path of each request,
 * and at two points of the login journey the files behind those paths are read from the client
 * build on disk and compressed here. The set is never emptied in between.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Benchmark, Figure } from '../figure'
import { openLoginForm, submitLogin } from '../journeys'

/** Scripts, styles and catalogues. */
const COUNTED = /^\/assets\/.+\.(js|css|json)$/

/** What a first visit fetches. The second figure includes the first. */
export const weight: Benchmark = async (rig) => {
  const phone = await rig.newPhone()
  const requested = new Set<string>()
  // Attached before the page opens, so the first requests count too. As a set of paths, it takes a
  // file requested twice only once.
  phone.on('request', (request) => requested.add(new URL(request.url()).pathname))

  function fetchedSoFar(label: string, limit: number): Figure {
    const sizes = [...requested]
      .filter((path) => COUNTED.test(path))
      .map((path) => gzipSync(readFileSync(join(rig.builds.client, path))).length)
    const value = sizes.reduce((sum, size) => sum + size, 0) / 1024
    return { label, value, limit, unit: 'KiB', detail: `${sizes.length} files, gzip` }
  }

  const page = await phone.newPage()
  await openLoginForm(page)
  // Must be computed before the login is submitted, because the set keeps growing.
  const login = fetchedSoFar('Script and style until the login form', 125)
  await submitLogin(page)
  return [login, fetchedSoFar('Script and style until the home stream', 170)]
}
