/**
 * The areas that outside members can be kept from, each with the state of those who are. They don't find the area in their menu,
 * and nobody finds them for its entries.
 */
export const areaLocks = {
  handovers: 'noHandovers',
  news: 'noNews',
  ideas: 'noIdeas',
  handbook: 'noHandbook',
  tasks2: 'noTasks',
  calendar2: 'noCalendar',
  repairTool: 'noRepair',
  guestRequest: 'noGuestRequest',
  housekeeping: 'noHousekeeping',
  /** All of them together. */
  taskTools: 'noGlitch',
  assets: 'noAsset',
  moments: 'noMoments',
  chat: 'noChat',
  market: 'noMarket',
  members: 'noMembers',
} as const
