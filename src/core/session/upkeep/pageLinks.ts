import { setting } from '@/platform/settings'

const faviconHosts = {
  vorlane: setting('VITE_VORLANE_BROWSER_HOST'),
  grendo: setting('VITE_GRENDO_BROWSER_HOST'),
}

/** Keeps "#!" links inside the app, even those with a target or on a page with a base address. */
export function handleInAppLinks(): void {
  document.body.addEventListener('click', (event) => {
    if (event.defaultPrevented || !(event.target instanceof Element)) return
    const href = event.target.closest('a')?.getAttribute('href')
    if (!href?.startsWith('#!')) return
    event.preventDefault()
    location.hash = href.slice(1)
  })
}

export function setEditionFavicon(): void {
  const icon = document.querySelector<HTMLLinkElement>('link[rel*="icon"]')
  const edition = Object.entries(faviconHosts).find(([, host]) => host && location.host.includes(host))?.[0]
  if (!icon || !edition) return
  icon.type = 'image/png'
  icon.href = `${location.origin}/images/symbols/favicon-${edition}.png`
}
