import { RESIZER } from '@/core/http/fitImage'
import { isOwnAddress, resolveAddress } from '@/core/http/ownAddress'
import { zubHosts } from '@/core/zubs/zubHosts'
import { setting } from '@/platform/settings'

/** An encoded slash could hide the way out of a folder. */
const leadsStraight = ({ pathname }: URL) => !/%2f|%5c/i.test(pathname)

/** The folders whose addresses give a file and do nothing else. An old text may name the build that a picture was part of. */
const FILE_FOLDER = /^\/+(dist\/builds\/\d+\/)?(uploads|images|img)\//

/** The service's scripts that give a picture, and the part of their address that names another one. */
const PICTURE_SCRIPTS: Partial<Record<string, string>> = {
  [`/${RESIZER}`]: 'file',
  '/proxy.php': 'q',
  '/placeholder.php': '',
}

function givesFile(url: URL): boolean {
  const parameter = PICTURE_SCRIPTS[url.pathname]
  if (parameter !== undefined) return url.searchParams.getAll(parameter).every(mayLoad)
  return FILE_FOLDER.test(url.pathname) && leadsStraight(url)
}

/** An uploaded file, be it through the resizer. */
export function isUploadAddress(url: URL): boolean {
  return (url.pathname.startsWith('/uploads/') || url.pathname === `/${RESIZER}`) && givesFile(url)
}

/**
 * Whether the app may load this address by itself where a text, a name or a value of others brings it in, as a picture for
 * one. Its readers' phones send their session along to the service, so there it has to be a file: anything else could act in
 * their name. Every way in which such an address is loaded asks here.
 */
export function mayLoad(address: string): boolean {
  const url = resolveAddress(address)
  if (!url || !['http:', 'https:'].includes(url.protocol)) return true
  return givesFile(url) || !isOwnAddress(url.href, zubHosts())
}

/** The address, or "" where it may not be loaded. */
export const loadable = (address: string): string => (mayLoad(address) ? address : '')

/** Whether the host holds nothing but pages to read: neither the app's screens nor anything that acts for a member. */
export const isWebsite = ({ hostname }: URL): boolean =>
  setting('VITE_PAGE_HOSTS').split(',').includes(hostname)

/**
 * Whether a link of others to this address of the service may be followed. Whatever acts there names an area and an action,
 * and a `GET` with the reader's cookies could be enough for it. So a page has to lie at the top, as the imprint does.
 */
export function mayFollow(url: URL): boolean {
  return isWebsite(url) || givesFile(url) || (/^\/[\w-]*$/.test(url.pathname) && !url.search)
}
