/** The handbook's own drawings, which explain more than a photo would. */
const page = (height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 ${height}" width="640" height="${height}" font-family="sans-serif">
    <rect width="640" height="${height}" fill="#f4f6f8"/>${content}</svg>`

/**
 * The x and y are the upper left corner. SVG places text by its baseline, so the label goes 7
 * below the middle to look centred at size 20: the bed at 60, 110 with 190 by 150 gets its label
 * at 155, 192.
 */
const box = (x: number, y: number, width: number, height: number, fill: string, label = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="8" fill="${fill}" stroke="#8a97a5" stroke-width="2"/>
   <text x="${x + width / 2}" y="${y + height / 2 + 7}" font-size="20" text-anchor="middle" fill="#33404d">${label}</text>`

/**
 * Unlike in a box, x and y are the centre here. The 8 lowers the baseline of the larger digits for
 * the same reason.
 */
const stop = (number: number, x: number, y: number) =>
  `<circle cx="${x}" cy="${y}" r="19" fill="#1f5fbf"/>
   <text x="${x}" y="${y + 8}" font-size="22" font-weight="bold" text-anchor="middle" fill="#fff">${number}</text>`

/**
 * Each drawing is put together once, on loading, and is 640 wide, the width that the article's
 * image tag states. SVG paints in the order of the list, so the room comes first and the numbered
 * stops last, on top of the dashed line. The stops are numbered by their position in the list, and
 * the line has its own coordinates: moving a stop means changing the path by hand. The four cloths
 * stand 152 apart, at 24, 176, 328 and 480; the last ends at 616 and leaves 24 on the right as on
 * the left.
 */
export const drawings = {
  /** The way round a room, from the window to the door. */
  cleaningOrder: page(
    400,
    [
      '<rect x="20" y="20" width="600" height="360" fill="#fff" stroke="#4a5866" stroke-width="6"/>',
      '<rect x="180" y="14" width="280" height="12" fill="#9fd0f0"/>',
      box(60, 110, 190, 150, '#dfe8f3', 'Bed'),
      box(330, 50, 210, 60, '#eadfce', 'Desk'),
      box(410, 210, 206, 166, '#d9efe9', 'Bathroom'),
      box(60, 300, 130, 60, '#eadfce', 'Wardrobe'),
      '<path d="M320 46 L290 180 L435 140 L125 285 L500 240 L320 350" fill="none" stroke="#1f5fbf" stroke-width="3" stroke-dasharray="8 8"/>',
      ...[
        [320, 46],
        [275, 190],
        [435, 135],
        [125, 285],
        [510, 236],
        [310, 350],
      ].map(([x = 0, y = 0], index) => stop(index + 1, x, y)),
    ].join(''),
  ),
  /** Where everybody meets after an alarm. */
  assemblyPoint: page(
    360,
    [
      box(40, 60, 330, 190, '#dfe8f3', 'Hotel Lindenkai'),
      box(470, 60, 130, 120, '#d9efe9', 'Car park'),
      '<rect y="280" width="640" height="60" fill="#c9d1d9"/><text x="40" y="318" font-size="20" fill="#33404d">Kaistraße</text>',
      '<path d="M370 150 H440 V225 H520" fill="none" stroke="#147a4b" stroke-width="8"/>',
      '<path d="M515 208 L548 225 L515 242 Z" fill="#147a4b"/>',
      '<circle cx="578" cy="225" r="26" fill="#147a4b"/><text x="578" y="234" font-size="26" font-weight="bold" text-anchor="middle" fill="#fff">A</text>',
    ].join(''),
  ),
  /** Which cloth is for what. */
  clothColours: page(
    200,
    [
      ['#e5484d', 'Toilet'],
      ['#f2c94c', 'Basin, shower'],
      ['#2f80ed', 'Furniture'],
      ['#27ae60', 'Minibar, cups'],
    ]
      .map(
        ([fill = '', label = ''], index) =>
          `<rect x="${24 + index * 152}" y="30" width="136" height="96" rx="10" fill="${fill}"/>
           <text x="${92 + index * 152}" y="164" font-size="20" text-anchor="middle" fill="#33404d">${label}</text>`,
      )
      .join(''),
  ),
} as const

/**
 * Taken from the keys, so a new drawing can be named in a sketch at once, and a renamed one shows
 * up as a type error where it is still used.
 */
export type Drawing = keyof typeof drawings
