import type { Api } from '../api'
import { badRequest } from '../refusals'

/** No real translation: each text comes back with a mark in front. */
export function translationRoutes(api: Api): void {
  api.post('ugcTranslation/translate', ({ body }) => {
    if (!body.has('item') || !body.has('itemType')) badRequest('item and itemType are required')
    const translation = body
      .list('entryText')
      .map((text) => (text && typeof text === 'string' ? `[Translated] ${text}` : ''))
    return { success: true, translation }
  })
}
