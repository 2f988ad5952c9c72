/** By then it covers the app, or it will never open and may be asked for again. */
const LONGEST_OPENING_MS = 5000

let opening: Promise<unknown> | undefined

/**
 * Opens something of the phone that covers the app, such as the camera or a file chooser. That takes a moment, in which
 * an impatient thumb taps again: the second tap gives `cancelled`, whatever it was to open.
 */
export async function openOnce<Result, Cancelled>(
  open: () => Promise<Result>,
  cancelled: Cancelled,
): Promise<Result | Cancelled> {
  if (opening) return cancelled
  const opened = open()
  opening = opened
  const release = () => {
    if (opening === opened) opening = undefined
  }
  const timer = setTimeout(release, LONGEST_OPENING_MS)
  try {
    return await opened
  } finally {
    clearTimeout(timer)
    release()
  }
}
