/** The major version of the old Edge browser, whose text selection differs from all others; else false. */
export function detectEdge(): number | false {
  const version = /.Edge\/(\d+)/.exec(navigator.userAgent)?.[1]
  return version !== undefined && Number(version)
}

export function getWindowScrollY(): number {
  return window.scrollY || document.documentElement.scrollTop || document.body.scrollTop
}

/** How far the page can scroll down. */
export function getMaxScrollY(): number {
  const { body, documentElement: page } = document
  const heights = [
    body.scrollHeight,
    body.offsetHeight,
    page.clientHeight,
    page.scrollHeight,
    page.offsetHeight,
  ]
  return Math.max(...heights) - window.innerHeight
}
