import type { Api } from '../api'
import { defineState } from '../state'

interface PushClient {
  userID: number
  type: string
  appType: string
  deviceID: string
}

/** The phones that have asked for pushes, by their token. The demo sends none. */
export const pushClientsOf = defineState(() => new Map<string, PushClient>())

export function pushRoutes(api: Api): void {
  api.post('pushService/registerMobileClient', ({ body, userID }) => {
    const client = {
      userID,
      type: body.text('type'),
      appType: body.text('appType'),
      deviceID: body.text('deviceID'),
    }
    pushClientsOf(api.demo).set(body.text('registerID'), client)
    return { success: true }
  })

  // Open, because it races the logout that causes it.
  api.open.post('pushService/removeMobileClient', ({ body }) => ({
    success: pushClientsOf(api.demo).delete(body.text('registerID')),
  }))
}
