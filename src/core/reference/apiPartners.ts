import { defineReference, type ReferenceAnswer } from './reference'

export type PartnersAnswer = ReferenceAnswer & Record<string, unknown>

/** The outside systems that are connected to the member's zubs. The answer is kept as it arrives. */
export const apiPartners = defineReference({
  endpoint: 'api/partner',
  cacheKey: 'apiPartners',
  acceptsAnyAnswer: true,
  read: (answer: PartnersAnswer) => ({ partners: answer }),
})
