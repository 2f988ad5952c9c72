/** As the phone's own camera saves its pictures for us. */
const QUALITY = 0.5
/** What phones can draw at once. */
const MOST_PIXELS = 16_000_000
/** A smaller PNG is a drawing or a screenshot. */
const SMALLEST_PNG = 1_000_000

const photos = new WeakSet<Blob>()

const isPhoto = ({ type, size }: File) =>
  /^image\/(jpeg|hei[cf])$/.test(type) || (type === 'image/png' && size >= SMALLEST_PNG)

/** Hotels' wifi is slow: these photos of the phone's library are made smaller on their way out. */
export function sendSmaller(files: File[]): File[] {
  for (const file of files) if (isPhoto(file)) photos.add(file)
  return files
}

/** The photo as a JPEG, the right way up. */
async function draw(photo: Blob): Promise<Blob | null> {
  const picture = await createImageBitmap(photo)
  const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (picture.width * picture.height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(picture.width * scale)
  canvas.height = Math.floor(picture.height * scale)
  const context = canvas.getContext('2d')
  if (!context) return null
  // What is transparent would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', QUALITY))
}

/** What cannot be drawn, or gets no smaller, stays as it is. */
export async function forSending(file: File): Promise<Blob> {
  if (!photos.has(file)) return file
  const smaller = await draw(file).catch(() => null)
  return smaller && smaller.size < file.size ? smaller : file
}
