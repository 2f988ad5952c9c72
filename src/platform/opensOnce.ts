/** By then it covers the app, or it will never open and may be asked for again. */
const LONGEST_OPENING_MS = 5000

/**
 * For what opens something of the phone that covers the app, such as the camera or a file chooser. That takes a moment, in
 * which an impatient thumb taps again: the second tap gives `cancelled`.
 */
export function opensOnce<Options extends unknown[], Result, Cancelled>(
  open: (...options: Options) => Promise<Result>,
  cancelled: Cancelled,
) {
  let opening: Promise<Result> | undefined

  return async (...options: Options): Promise<Result | Cancelled> => {
    if (opening) return cancelled
    const opened = open(...options)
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
}
