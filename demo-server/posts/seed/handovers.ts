/*
 * Describes the sample handovers as plain sketches: who wrote what to whom and when, with extras
 * such as comments, photos, a checklist or a talk with a guest. The list sits in a function, so
 * the times from hoursAgo are worked out anew at each call; 24 * 5 + 9 means five days and nine
 * hours back. Recipients are whole groups through groups(), or single members followed by groups
 * through audience(). The entry of type API matters to the action routes, since doAction refuses
 * handovers of any other type.
 */
import { GROUP, GUEST, USER, ZUB } from '../../hotel/ids'
import { groups, hoursAgo } from '../../tasks/seed/sketch'
import { audience } from '../../tasks/task'
import type { PostSketch } from './sketch'

/**
 * These IDs appear as authors, as readers and as the first value of a comment, which is followed
 * by its text and, if needed, options such as isReply. In guestTalk, GUEST marks what the guest
 * wrote, and a member's ID marks the hotel's answers. No readBy list names the author of its own
 * entry, and the last two entries have no such list. Only the pool bar entry sets a zubID; the
 * others leave it out.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, pin, resort, nopin } = USER

/** Oldest first. */
export const handovers = (): PostSketch[] => [
  {
    title: 'Night shift: quiet, one late arrival',
    createrID: pin,
    createTime: hoursAgo(24 * 5 + 9),
    recipients: groups(GROUP.frontOffice),
    text: '<p>Room 304 arrived at two. They would like a late breakfast, the kitchen knows.</p>',
    readBy: [reception, nopin],
  },
  {
    title: 'Linen delivery is short',
    createrID: supervisor,
    createTime: hoursAgo(24 * 4 + 4),
    recipients: groups(GROUP.housekeeping),
    text: `<p>Forty duvet covers are missing. They come with tomorrow's van. Until then please use the spare ones from the
      third floor.</p>`,
    readBy: [attendant],
    comments: [[attendant, 'I took twelve from the third floor, and wrote them down.']],
  },
  {
    title: 'Key for the machine room',
    createrID: dispatcher,
    createTime: hoursAgo(24 * 3 + 2),
    recipients: audience([technician], [GROUP.frontOffice]),
    text: '<p>Ralf comes on Friday at eight and needs it. It lies in the safe.</p>',
    readBy: [technician, reception],
  },
  {
    title: 'Our guest review of the week',
    type: 'API',
    apiType: 'customerAlliance',
    createrID: manager,
    createTime: hoursAgo(52),
    recipients: groups(GROUP.frontOffice, GROUP.management),
    text: `<p><img src="/images/api/customerAlliance/logo.svg" alt="" width="120" height="32"></p>
      <p><b>9.2 of 10</b>, by a couple who stayed for three nights:</p><blockquote>The team at the front desk remembered
      our anniversary. There were flowers in the room. We will be back.</blockquote>`,
    readBy: [reception],
  },
  {
    title: 'Can I park a camper van?',
    type: 'BOT',
    guestName: 'Mira Holm',
    createrID: manager,
    createTime: hoursAgo(26),
    recipients: groups(GROUP.frontOffice),
    text: '<p>A guest has written to us by messenger.</p>',
    readBy: [reception],
    comments: [
      [reception, 'The yard has room for one van. I am keeping it for her.'],
      [dispatcher, 'Fine, I will move the tools.', { isReply: true }],
    ],
    guestTalk: [
      [GUEST, 'Hello, can I park a camper van at the hotel?'],
      [reception, 'The garage is two metres high, but there is room in the yard. Shall I keep it for you?'],
      [GUEST, 'Yes, please. We arrive on Friday.'],
    ],
  },
  {
    title: 'Front desk, early to late shift',
    createrID: reception,
    createTime: hoursAgo(6),
    recipients: audience([manager], [GROUP.frontOffice]),
    text: `<p>A calm morning. What is still open:</p><ul><li><b>107</b> waits for the airline to bring a suitcase.</li>
      <li><b>204</b> would like a cot before six.</li><li>The card reader on the left needs a restart now and then.</li>
      </ul><p>The group of eighteen comes at five. Their keys are in the blue box.</p>`,
    photos: [['The blue box', 'room']],
    hasChecklist: true,
    comments: [[pin, 'The cot is on its way up.']],
    readBy: [pin],
  },
  {
    title: 'Boiler pressure is low again',
    createrID: technician,
    createTime: hoursAgo(3),
    recipients: audience([dispatcher, manager]),
    readPublic: 0,
    text: '<p>I have topped it up to 1.6 bar. Please look at it every two hours, and call me below 1.2.</p>',
    tags: 'boiler',
  },
  {
    title: 'Pool bar, towels and keys',
    zubID: ZUB.resort,
    createrID: resort,
    createTime: hoursAgo(9),
    recipients: groups(GROUP.resortService),
    text: '<p>The key to the towel store is at the spa.</p>',
  },
]
