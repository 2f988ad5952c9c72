/** Where the phone keeps a board as it has last shown it. That of the home screen has no type. */
export const boardPlace = (boardType = 'home') => `dashboard/board/${boardType}`
/** Where it keeps which zubs and clusters there are figures of. */
export const PROPERTIES_PLACE = 'analytics/properties'
