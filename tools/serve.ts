// Serves the client and the demo server on one origin: from the sources, or with --built as a production build.
import type { Server } from 'node:http'
import express from 'express'
import { createServer, type Plugin } from 'vite'
import { startDemoServer } from '../demo-server/server'
import { buildDemoClient, pointClientAtOwnOrigin } from './demoClient'

const port = Number(process.env.PORT ?? 5173)

// A newcomer has to read these, and the placeholders of `.env` lead nowhere.
const pages = `http://localhost:${port}/pages`
process.env.VITE_PRIVACY_PAGE = `${pages}/privacy/`
process.env.VITE_TERMS_PAGE_DE = `${pages}/terms/de`
process.env.VITE_TERMS_PAGE_EN = `${pages}/terms/en`

/** An open tab waits in a worker for a restarted server, and then loads the page anew. The page's own policy would forbid that worker. */
const allowReloading: Plugin = {
  name: 'allow-reloading',
  transformIndexHtml: (html) => html.replace("script-src 'self';", "$& worker-src 'self' blob:;"),
}

async function fromSources(server: Server) {
  pointClientAtOwnOrigin()
  const vite = await createServer({
    plugins: [allowReloading],
    server: { middlewareMode: true, ws: { server } },
  })
  return vite.middlewares
}

const fromBuild = async () => express.static(await buildDemoClient('production'))

function explain(failure: unknown): never {
  if (!(failure instanceof Error && 'code' in failure && failure.code === 'EADDRINUSE')) throw failure
  console.error(
    `\n  Port ${port} is taken. Name a free one in PORT, such as PORT=${port + 1}, and start again.\n`,
  )
  process.exit(1)
}

const { url, demo } = await startDemoServer({
  port,
  client: process.argv.includes('--built') ? fromBuild : fromSources,
  onProblem: console.error,
  colleaguesAnswer: true,
}).catch(explain)

console.log(`
  The app runs at ${url}

  Log in as manager, reception, technician or attendant, with the password "${demo.options.password}".
`)
