import { apiBase } from '@/core/http/apiBase'
import { toDevicePixels } from '@/lib/devicePixels'

export interface Size {
  width?: number
  height?: number
}

export interface SizeRequest {
  /** Pixels, or a share of the container such as "50%". */
  width?: number | string
  height?: number
  maxWidth?: number
  maxHeight?: number
  /** Fits the two maxima into the container, keeping their ratio. */
  autoSize?: boolean
}

export function dependsOnContainer({ width, autoSize }: SizeRequest): boolean {
  return autoSize === true || String(width).endsWith('%')
}

/** The size of the picture in CSS pixels. A container side of 0 has not been laid out and sets no limit. */
export function fittedSize(request: SizeRequest, container: Required<Size>): Size {
  const { maxWidth, maxHeight, height } = request
  if (request.autoSize) {
    const ratio = (room: number, wanted?: number) => (room && wanted ? room / wanted : 1)
    const scale = Math.min(1, ratio(container.width, maxWidth), ratio(container.height, maxHeight))
    return {
      width: maxWidth && Math.round(maxWidth * scale),
      height: maxHeight && Math.round(maxHeight * scale),
    }
  }
  const given = parseFloat(String(request.width))
  const width = dependsOnContainer(request) ? Math.round((given * container.width) / 100) : given
  return { width: width ? Math.min(width, maxWidth ?? width) : undefined, height }
}

/** Where to load a file from: the server's image fitting, except for what that cannot or need not scale. */
export function fitImg(file: string, { width, height }: Size, border = false): string {
  if (/^https?:\/\//.test(file) || file.endsWith('.svg')) return file
  if ((!width && !height) || /^[^?]*\.gif(\?|$)/.test(file)) return apiBase.get() + file

  const query = [
    width ? `width=${toDevicePixels(width)}` : '',
    height ? `&height=${toDevicePixels(height)}` : '',
    border ? '' : '&border=0',
    // Unencoded on purpose: the file's own signature becomes parameters of this request.
    `&cut=1&file=${file.replace('?', '&')}`,
  ]
  return `${apiBase.get()}components/default/ressourceServer/fitImage.php?${query.join('')}`
}
