/*
 * Fills the demo with conversations at start. Tasks find their lines by title, and the attendant's
 * open works of today find theirs by position. Both go through seedThread, which spreads the lines
 * over time and adds them in order. That order matters, because a reply looks back at the comments
 * already in the thread.
 */
import { dayFromToday, HOUR } from '../clock'
import { addPicture } from '../files/store'
import { USER } from '../hotel/ids'
import { housekeepingOf } from '../housekeeping/state'
import type { Demo } from '../state'
import { tasksOf } from '../tasks/store'
import { createPool } from '../uploads/pools'
import { withMentions } from './mentions'
import { addComment, threadOf, type DemoThread } from './store'

/**
 * The fixtures below name authors by these IDs, and so do the "@" mentions inside the texts.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, outside } = USER

/** "@3" in a text mentions that member. A reply answers the last line that is none. */
export type Line = [authorID: number, text: string, more?: { isReply?: boolean; picture?: string }]

/**
 * Shorthand for the third element of a line that is a reply.
 */
const isReply = { isReply: true }

/**
 * Keyed by the exact task title. If a title changes in the task seed, its conversation is silently
 * left out.
 */
const ON_TASKS: Record<string, Line[]> = {
  'Air conditioning does not cool': [
    [reception, 'The guest is out until about six, so you can go in at any time.'],
    [technician, 'The filter was clogged. I have cleaned it, but the air is still only lukewarm.'],
    [dispatcher, 'Did you check the valve? We had that next door in spring.', isReply],
    [technician, `@${dispatcher} Good call, it is stuck half shut.`, isReply],
    [
      technician,
      'This is the unit. We have one spare valve in the workshop.',
      { picture: 'Air conditioning' },
    ],
    [manager, `@${reception} If it is not running by five, please offer them another room.`],
    [reception, 'Will do, I am holding one on the same floor 👍', isReply],
  ],
  'Guest lift stops below the floor': [
    [dispatcher, 'It stops about three centimetres low, mostly on the second floor.'],
    [reception, 'The signs are up, and we send guests with luggage to the other lift.'],
    [outside, 'I can be there tomorrow at eight. Please have the machine room unlocked.'],
    [technician, 'I will meet you at the staff entrance.', isReply],
    [outside, 'The levelling sensor is worn. I have ordered a new one.'],
    [manager, 'We are full at the weekend. Will it be here by then?'],
    [outside, 'It has been shipped, so yes. Fitting it takes two hours.', isReply],
    [supervisor, 'Please not before eleven, we need both lifts for the linen.'],
  ],
  'Tap drips': [[attendant, 'It is the cold tap of the basin. I put a towel underneath.']],
  'Water stain on the ceiling is spreading': [
    [supervisor, `@${technician} It has doubled since this morning.`, { picture: 'Ceiling' }],
    [reception, 'The room above is empty. I have blocked both.'],
  ],
  'Birthday cake with dinner': [[reception, '<b>No nuts</b>, please: her son is allergic.']],
  'Noise from the bar after midnight': [
    [manager, 'I have spoken to the guest and taken breakfast off the bill.'],
    [reception, 'Thank you. They were much happier when they came by just now.', isReply],
  ],
  'Prepare the suite for Mrs Lindqvist': [
    [manager, 'She asked for white tulips last time, and for a second duvet.'],
    [supervisor, 'The duvet is in. The florist comes at two.', isReply],
  ],
}

/**
 * The first entry goes to the first matching work, the second to the next.
 */
const ON_WORKS: Line[][] = [
  [[supervisor, 'The guest asked for two more pillows, without feathers.']],
  [
    [reception, 'The next guests are arriving early. Could you do this room first?'],
    [attendant, 'Yes, right after the one I am in.', isReply],
  ],
]

/** Spreads the lines over the time from `since` until now. */
export function seedThread(demo: Demo, thread: DemoThread, since: number, lines: Line[]): void {
  // One gap more than there are lines keeps the first off `since` and the last off now. Two lines
  // over 3600 seconds get a pause of 1200, so they land after 20 and 40 minutes. A `since` in the
  // future gives a pause of 0.
  const pause = Math.max(0, Date.now() / 1000 - since) / (lines.length + 1)
  // Each pass sees the comments added by the earlier ones. In the air conditioning thread, lines
  // three and four both answer line two, because findLast skips replies.
  lines.forEach(([createrID, text, { isReply, picture } = {}], index) => {
    addComment(demo, thread, {
      createrID,
      text: withMentions(demo, text),
      createTime: Math.floor(since + (index + 1) * pause),
      isReplyTo: isReply ? thread.comments.findLast((comment) => !comment.isReplyTo)?.ID : undefined,
      filePoolID: picture ? createPool(demo, [addPicture(demo, picture)]) : undefined,
    })
  })
}

export function seedComments(demo: Demo): void {
  for (const task of tasksOf(demo)) {
    // Most titles have no entry, and such a task keeps no seeded comments.
    const lines = ON_TASKS[task.title]
    if (lines) seedThread(demo, threadOf(demo, `task:${task.eventID}`), task.createTime, lines)
  }

  // Keeps the order of the works, which decides who gets which entry of ON_WORKS.
  const ahead = housekeepingOf(demo).works.filter(
    (work) => work.userID === attendant && work.day === dayFromToday(0) && work.workStatus === 'open',
  )
  ON_WORKS.forEach((lines, index) => {
    const work = ahead[index]
    // With fewer matching works than entries, the remaining entries are dropped. A single line
    // lands half an hour ago.
    if (work) seedThread(demo, threadOf(demo, `work:${work.ID}`), Date.now() / 1000 - HOUR, lines)
  })
}
