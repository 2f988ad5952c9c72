import type { Fields } from '../fields'
import { imageSize } from '../files/imageSize'
import { filesOf } from '../files/store'
import { refuse } from '../refusals'
import type { Demo } from '../state'

/** Crops a stored picture by framing it in a drawing. Gives the fields of its record that have changed. */
export function cropPicture(demo: Demo, ID: number, box: Fields) {
  const file = filesOf(demo).get(ID) ?? refuse('file not found')
  const whole = imageSize(file.content)
  const across = (name: string) => Math.round(box.number(name) * whole.width)
  const down = (name: string) => Math.round(box.number(name) * whole.height)
  const meta = { width: across('width'), height: down('height') }

  file.content = Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${meta.width}" height="${meta.height}" ` +
      `viewBox="${across('left')} ${down('top')} ${meta.width} ${meta.height}">` +
      `<image width="${whole.width}" height="${whole.height}" preserveAspectRatio="none" ` +
      `href="data:${file.record.mimeType};base64,${file.content.toString('base64')}"/></svg>`,
  )
  // Under a new name, or the phone would go on showing the picture that it has cached.
  const fileName = file.record.fileName.replace(/[^/]+$/, 'cropped_$&')
  const changes = { fileName, file_name: fileName, mimeType: 'image/svg+xml', meta }
  Object.assign(file.record, changes)
  return changes
}
