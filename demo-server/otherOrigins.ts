import type { RequestHandler } from 'express'

/** The Android app's page, and a client that some other local server hands out. */
export const LOOPBACK_ORIGIN = /^https?:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/

const HEADERS = {
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
  'Access-Control-Allow-Headers': 'Content-Type, X-Quivora-App, X-Zub, X-Si, X-XSRF-TOKEN',
  'Access-Control-Expose-Headers': 'Content-Disposition, X-Quivora-Cache-Update, X-Reregister-Push',
  'Access-Control-Max-Age': '600',
}

/** What a server has to send before a page of another origin may use it; see `docs/server.md`. */
export const allowOtherOrigins: RequestHandler = (request, response, next) => {
  const origin = request.get('Origin')
  response.vary('Origin')
  if (!origin || !LOOPBACK_ORIGIN.test(origin)) {
    next()
    return
  }
  response.set({ ...HEADERS, 'Access-Control-Allow-Origin': origin })
  if (request.method === 'OPTIONS') response.status(204).end()
  else next()
}
