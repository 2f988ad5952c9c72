import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { transport } from '@/core/http/transport'

/** Sends a failed request again. The notification poll is left to fail: its next round comes anyway. */
export function resend(failure: HttpFailure): Promise<HttpAnswer> {
  const { config } = failure
  return config.url.includes('notifications.json') ? Promise.reject(failure) : transport.send(config)
}
