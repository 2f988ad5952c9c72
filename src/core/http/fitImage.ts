import { toDevicePixels } from '@/lib/devicePixels'
import { objectToQueryString } from '@/lib/objectToQueryString'
import { apiBase } from './apiBase'

/** The server's script that scales a picture, as a path without the first slash. */
export const RESIZER = 'components/default/ressourceServer/fitImage.php'

/** The address of a picture scaled by the server to a size in CSS pixels. */
export function fitImage(file: string, width?: number, height?: number, border?: boolean): string {
  const query = {
    cut: 1,
    // Unencoded on purpose: the file's own signature becomes parameters of this request.
    file: file.replace('?', '&'),
    zoom: 1,
    width: width ? toDevicePixels(width) : undefined,
    height: height ? toDevicePixels(height) : undefined,
    border: border === false ? 0 : undefined,
  }
  return `${apiBase.get()}${RESIZER}?${objectToQueryString(query, true)}`
}
