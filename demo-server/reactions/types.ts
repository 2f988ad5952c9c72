/*
 * Builds the list of reaction types from a table of name, colour and path data, drawing each white
 * shape on a coloured SVG circle.
 */
import { mark } from '../lang'

/** White shapes on a 24 x 24 grid. */
const TYPES = [
  [
    mark('Like', 'reactions'),
    '#1f6fd6',
    'M6 11h2.4v7H6zM9.4 11l2.8-5.4c1.5 0 2 1.1 1.6 2.4l-.6 2.2h3.6c1 0 1.6.8 1.4 1.7l-1 4.8c-.2.8-.7 1.3-1.5 1.3H9.4z',
  ],
  [
    mark('Love', 'reactions'),
    '#d92b4b',
    'M12 18.5C8 15.6 5.5 13.3 5.5 10.5a3.4 3.4 0 0 1 6.5-1.4 3.4 3.4 0 0 1 6.5 1.4c0 2.8-2.5 5.1-6.5 8z',
  ],
  [
    mark('Wonderful', 'reactions'),
    '#d98a00',
    'M12 4.5l2.2 4.7 5 .6-3.7 3.5 1 5-4.5-2.5-4.5 2.5 1-5-3.7-3.5 5-.6z',
  ],
  [
    mark('Curious', 'reactions'),
    '#7a4bd1',
    'M12 5a4.6 4.6 0 0 1 2.6 8.4V15.5H9.4v-2.1A4.6 4.6 0 0 1 12 5zM9.8 16.5h4.4V18l-1 1h-2.4l-1-1z',
  ],
  [
    mark('Celebrate', 'reactions'),
    '#15905a',
    'M6 18l3-9 6 6zM12 5h2v3.5h-2zM15.5 10H19v2h-3.5zM16 6h2v2h-2z',
  ],
] as const

/**
 * IDs come from the position in the table, so Like is 1 and Celebrate 5, and a row put in between
 * renumbers those after it. The lower-cased name is part of `iconUrl`, so renaming a type changes
 * that address too.
 */
export const reactionTypes = TYPES.map(([name, color, shape], index) => ({
  id: index + 1,
  name,
  iconUrl: `/img/reactions/${name.toLowerCase()}.svg`,
  picture: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><circle cx="12" cy="12" r="12" fill="${color}"/><path d="${shape}" fill="#fff"/></svg>`,
}))
