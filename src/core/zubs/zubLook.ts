import { ajax } from '@/core/http/ajax'
import { apiBase } from '@/core/http/apiBase'
import { behindFirstScreen } from '@/core/session/firstScreen'
import { userCore } from '@/core/session/userCore'
import { path } from '@/lib/path'
import { accentPalette, applyAccent } from '@/ui/theme/accent'
import { zubsCore } from './zubsCore'
import './zubHooks.css'

/** With its "#"; "" for a zub that is not the member's. */
export function getZubColor(zubID = userCore.get().homezubID): string {
  const color = zubsCore.get()[zubID]?.mainColor
  return color ? `#${color}` : ''
}

/** Makes 3 or 6 hex digits the app's accent. Anything else leaves the colour in force. */
export function setZubColorCss(color: string): void {
  if (accentPalette(color)) applyAccent(color)
  else console.warn('Bad Hex:', color)
}

function addRemoteCss(memberID: number): void {
  const style = document.head.appendChild(
    Object.assign(document.createElement('style'), { id: 'remote_css' }),
  )
  const request = ajax<string>(`/zub/remote_style?user_id=${memberID}`, { responseType: 'text' })
  const apply = (css: string) => (style.textContent = css)
  const readFresh = () => request.recache().then(apply)
  // The app is usable without the zub's own styles.
  void request
    .stored()
    .then((css) => {
      if (css === null) return readFresh()
      apply(css)
      behindFirstScreen(readFresh)
    })
    .catch(() => undefined)
}

function addCustomCss(name: string): void {
  const href = apiBase.get() + path`css/custom/mobile.${name}?1`
  document.head.append(
    Object.assign(document.createElement('link'), { id: 'custom_css', rel: 'stylesheet', href }),
  )
}

/** Adds the style sheets that the server keeps for the member's zub, each once. */
export function setZubCss(member: { ID: number; homezubID: number }): void {
  if (!member.ID || document.getElementById('custom_css')) return
  if (!document.getElementById('remote_css')) addRemoteCss(member.ID)
  const customCss = zubsCore.get()[member.homezubID]?.customCss
  if (customCss) addCustomCss(customCss)
}
