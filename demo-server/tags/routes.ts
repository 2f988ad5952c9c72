/*
 * Answers every tag cloud request with the same fixed counts, whatever the area.
 */
import type { Api } from '../api'

const tagCloud = {
  Breakfast: 14,
  'F&B': 9,
  Safety: 11,
  Spa: 4,
  Renovation: 7,
  Training: 5,
  VIP: 12,
  Parking: 2,
  Events: 8,
}

export function tagRoutes(api: Api): void {
  api.get(':area/getTagCloud', () => ({ success: true, tagCloud }))
}
