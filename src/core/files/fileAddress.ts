import { RESIZER } from '@/core/http/fitImage'
import { isOwnAddress, parseAddress } from '@/core/http/ownAddress'
import { zubHosts } from '@/core/zubs/zubHosts'

/** An encoded slash could hide the way out of a folder. */
const leadsStraight = ({ pathname }: URL) => !/%2f|%5c/i.test(pathname)

/** An uploaded file, be it through the resizer. */
export function isUploadAddress(url: URL): boolean {
  return (url.pathname.startsWith('/uploads/') || url.pathname === `/${RESIZER}`) && leadsStraight(url)
}

/** The folders whose addresses give a file and do nothing else. An old text may name the build that a picture was part of. */
const FILE_FOLDER = /^\/+(dist\/builds\/\d+\/)?(uploads|images|img)\//

/** The service's scripts that give a picture, and the part of their address that names another one. */
const PICTURE_SCRIPTS: Partial<Record<string, string>> = {
  [`/${RESIZER}`]: 'file',
  '/proxy.php': 'q',
  '/placeholder.php': '',
}

/**
 * Whether a text may load this address by itself, as a picture for one. Its readers' phones send their session along to the
 * service, so there it has to be a file: anything else could act in their name.
 */
export function mayLoad(address: string): boolean {
  const url = parseAddress(address)
  if (!url || !['http:', 'https:'].includes(url.protocol) || !isOwnAddress(url.href, zubHosts())) return true
  const parameter = PICTURE_SCRIPTS[url.pathname]
  if (parameter !== undefined) return url.searchParams.getAll(parameter).every(mayLoad)
  return FILE_FOLDER.test(url.pathname) && leadsStraight(url)
}
