import { setting } from '@/platform/settings'

export interface ChatBackend {
  address: string
  withCredentials: boolean
}

function isOnOneOf(hostname: string, domains: string): boolean {
  return domains.split(',').some((domain) => domain && `.${hostname}`.endsWith(`.${domain}`))
}

/** Where the chat socket of an API server is: the same address with another first host label. */
export function chatBackendOf(base: string): ChatBackend {
  const { hostname } = new URL(base)
  if (isOnOneOf(hostname, setting('VITE_LOCAL_DEVELOPMENT_DOMAIN')))
    return { address: base, withCredentials: false }

  const isDevelopment = isOnOneOf(hostname, setting('VITE_CHAT_DEVELOPMENT_DOMAINS'))
  const label = setting(isDevelopment ? 'VITE_CHAT_DEVELOPMENT_HOST_LABEL' : 'VITE_CHAT_HOST_LABEL')
  return { address: `https://${label}.${base.slice(base.indexOf('.') + 1)}`, withCredentials: !isDevelopment }
}
