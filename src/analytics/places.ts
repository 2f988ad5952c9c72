/** Where the phone keeps the board that it has last shown. */
export const BOARD_PLACE = 'dashboard/board'
/** Where it keeps which zubs and clusters there are figures of. */
export const PROPERTIES_PLACE = 'analytics/properties'
