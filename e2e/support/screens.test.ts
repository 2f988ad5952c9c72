/*
 * Resolves the address of each listed screen through the real router and fails on routes whose
 * component none of them reaches. Routes that share a component need only one row. A demo server
 * is started because some addresses hold IDs of its seeded data.
 */
import { expect, it } from 'vitest'
import type { RouteRecordNormalized } from 'vue-router'
import { startDemoServer } from '../../demo-server/server'
import { installRoutes } from '../../src/app/routes'
import { router } from '../../src/core/navigation/router'
import { addressIn, screens } from './screens'

/** The call that loads a component names its file. To load them all would only take longer. */
const componentOf = (route: RouteRecordNormalized | undefined) => {
  const load = route?.components?.default
  return typeof load === 'function' ? load.toString() : undefined
}

it('has a row for every screen component of the route table', async () => {
  installRoutes()
  const server = await startDemoServer({
    client: () => (_request, _response, next) => next(),
    onProblem: () => undefined,
  })
  const walked = screens.map(({ address }) =>
    componentOf(router.resolve(addressIn(server.demo, address)).matched[0]),
  )
  // Closed before the expectation, so that a failing one does not leave the server running.
  await server.close()

  const unseen = router
    .getRoutes()
    .filter((route) => route.components && !route.path.startsWith('/gallery'))
    .filter((route) => !walked.includes(componentOf(route)))
  expect(unseen.map(({ path }) => path)).toEqual([])
})
