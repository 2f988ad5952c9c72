// Serves the client and the demo server on one origin: from the sources, or with --built as a production build.
import type { Server } from 'node:http'
import express from 'express'
import { createServer } from 'vite'
import { startDemoServer } from '../demo-server/server'
import { buildDemoClient, pointClientAtOwnOrigin } from './demoClient'

async function fromSources(server: Server) {
  pointClientAtOwnOrigin()
  const vite = await createServer({ server: { middlewareMode: true, ws: { server } } })
  return vite.middlewares
}

const fromBuild = async () => express.static(await buildDemoClient('production'))

const { url, demo } = await startDemoServer({
  port: Number(process.env.PORT ?? 5173),
  client: process.argv.includes('--built') ? fromBuild : fromSources,
  onProblem: console.error,
  colleaguesAnswer: true,
})

console.log(`
  The app runs at ${url}

  Log in as manager, reception, technician or attendant, with the password "${demo.options.password}".
`)
