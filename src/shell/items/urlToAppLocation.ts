/**
 * Translates a link into a phone route. The link is cut down to the address behind `#!`, and the
 * first rule whose pattern fits builds the route from that address and the captured groups. A list
 * address that names no entry comes back unchanged, while an address that fits no rule gives
 * false.
 */
const DETAIL_ROUTES: Record<string, string> = {
  handover: '/handover/detail',
  handovers: '/handover/detail',
  news: '/news/detail',
  ideas: '/ideas/detail',
  user: '/user/detail',
  handbooks: '/handbooks/detail',
}

const detailRoute = (area: string, id: string) => `${DETAIL_ROUTES[area] ?? ''}/${id}`

function postRoute(address: string, area: string): string {
  // `\W` demands a character before `ID` that is no letter, digit or underscore: `?ID=8` gives 8,
  // while `zubID=8` gives nothing.
  const id = /\WID=(\d+)/.exec(address)?.[1]
  return id ? detailRoute(area, id) : address
}

function taskRoute(address: string, area: string): string {
  const taskID = /taskID=(\d+)/.exec(address)?.[1]
  // A task without a day gets day 0: `/tasks?taskID=5` becomes `/tasks/detail/5/0`.
  const dayID = /dayID=(\d+)/.exec(address)?.[1] ?? 0
  return taskID ? `/${area}/detail/${taskID}/${dayID}` : address
}

/** Tried in order. A rule gets the address and its pattern's groups. */
const RULES: [pattern: RegExp, route: (address: string, ...groups: string[]) => string][] = [
  [/\/(handover|news|ideas|user)\/show\/(\d+)/, (_, area, id) => detailRoute(area, id)],
  [/\/handbook\/show\/article-(\d+)/, (_, id) => `/handbooks/detail/${id}`],
  [/\/handbook\/show\/category-(\d+)/, (_, id) => `/handbooks?categoryID=${id}`],
  [/^\/(news|ideas|handovers|handbooks)/, postRoute],
  [/^\/(tasks|guest|repair|calendar|tmTool\/[\w-]+)/, taskRoute],
  [/^\/(housekeeping|ppm)\?workid=(\d+)/, (_, area, id) => `/${area}/detail/${id}`],
  [/^\/(?:housekeeping|ppm)\/detail\/\d+/, (address) => address],
]

/** The phone route for a link into the service's web client; false when the link is not one. */
export function urlToAppLocation(link: string): string | false {
  // Cuts through the first `#!` that a slash follows. A link without one stays whole, so only the
  // unanchored patterns can still fit it.
  const address = link.replace(/^.*?#!(?=\/)/s, '').replace(/#currentItem$/, '')
  for (const [pattern, route] of RULES) {
    const match = pattern.exec(address)
    if (match) return route(address, ...match.slice(1))
  }
  return false
}
