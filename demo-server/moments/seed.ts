/*
 * Fills the demo with moments, complete with pictures, reactions, comments and the matching
 * entries in the record of past notifications. Each sketch gives its age instead of a date, so the
 * moments look recent whenever the demo starts. A sketch becomes an attachment pool first, then a
 * moment, and its reactions and comments are attached by the ID or key of that moment. The past
 * entries come last because they are read back from the finished thread.
 */
import { DAY, HOUR, now } from '../clock'
import { seedThread, type Line } from '../comments/seed'
import { threadOf } from '../comments/store'
import { addFile, addPicture } from '../files/store'
import { picturePath, type Motif } from '../files/pictures'
import { USER, ZUB } from '../hotel/ids'
import { pastOf } from '../notifications/past'
import { reactionsTo } from '../reactions/store'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { createPool, toAttachment } from '../uploads/pools'
import { addMoment, concernedBy, poolKeyOf, toDemoItem } from './store'

/**
 * These are all member IDs. `resort` is a member too; the zub of that name is ZUB.resort.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, resort, sso } = USER
/**
 * The numbers are the stored reaction types, and the position in the list decides them: `love` is
 * 2.
 */
const [like, love, wonderful, curious, celebrate] = [1, 2, 3, 4, 5] as const

interface Sketch {
  createrID: number
  /** Seconds. */
  age: number
  text: string
  photos?: [title: string, motif: Motif][]
  /** The reaction type of each member. */
  reactions?: Partial<Record<number, number>>
  comments?: Line[]
  zubID?: number
  /** A web page whose preview the server has made. */
  page?: { title: string; link: string; picture: string }
}

/**
 * The order here does not matter, since seeding sorts by age. Text, reactions and comments are
 * sample content; members appear as computed keys, so their IDs are set in one place.
 */
const MOMENTS: Sketch[] = [
  {
    createrID: reception,
    age: 2 * HOUR,
    text: 'Sunset over the harbour from the roof terrace. Guests were queuing for photos tonight! #Lindenkai #goldenhour',
    photos: [
      ['Sunset over the harbour', 'sunset'],
      ['The terrace this morning', 'outdoors'],
    ],
    reactions: { [manager]: love, [attendant]: love, [technician]: like, [supervisor]: wonderful },
    comments: [
      [supervisor, 'Can we have this one for the website?'],
      [reception, 'Of course, I will send it to you.', { isReply: true }],
    ],
  },
  {
    createrID: supervisor,
    age: 8 * HOUR,
    text: 'A hundred rooms before noon. Thank you, #housekeeping!',
    photos: [['The last room of the morning', 'room']],
    reactions: { [manager]: celebrate, [reception]: like, [attendant]: love },
    comments: [[reception, 'Not one guest had to wait today.']],
  },
  {
    createrID: manager,
    age: DAY + 3 * HOUR,
    text: 'Ten years at the Lindenkai: happy anniversary, Marek! There is cake in the staff canteen until three.',
    photos: [['Anniversary cake', 'cake']],
    reactions: {
      [reception]: celebrate,
      [technician]: love,
      [attendant]: celebrate,
      [dispatcher]: celebrate,
      [supervisor]: love,
    },
    comments: [
      [dispatcher, 'Well deserved. Nobody knows this house as he does.'],
      [technician, 'Thank you all. The cake is gone already 😄'],
    ],
  },
  {
    createrID: attendant,
    age: 2 * DAY,
    text: 'A guest left this on the pillow: "The cleanest room I have ever had." My day is made.',
    reactions: { [supervisor]: love, [manager]: love },
  },
  {
    createrID: sso,
    age: 3 * DAY,
    text: 'The harbour regatta starts on Saturday. Tell your guests to book their breakfast early: https://regatta.example/programme',
    page: {
      title: 'Harbour regatta: programme and viewing points',
      link: 'https://regatta.example/programme',
      picture: 'Regatta',
    },
    reactions: { [reception]: curious },
  },
  {
    createrID: technician,
    age: 5 * DAY,
    text: 'New light in the lobby bathroom. Before you ask: yes, it dims.',
    photos: [['Lobby bathroom', 'bathroom']],
    reactions: { [dispatcher]: like },
  },
  {
    createrID: resort,
    age: DAY,
    zubID: ZUB.resort,
    text: 'First swim of the season. The water has 19 degrees, the team had 12 volunteers.',
    photos: [['The bay', 'sunset']],
    reactions: { [manager]: wonderful },
  },
]

/**
 * Makes a pool for every sketch, an empty one if it has neither photos nor a page.
 */
function poolOf(demo: Demo, { photos = [], page }: Sketch): number {
  const pictures = photos.map(([title, motif]) => toAttachment(addPicture(demo, title, motif)))
  if (!page) return createPool(demo, pictures)
  // A link is stored as a file without content. What the client shows comes from the preview built
  // below.
  const file = addFile(demo, { title: page.title, mimeType: 'link/external', content: '' })
  // The spread has to come first, so that the link and the picture replace what toAttachment
  // derived from the empty file. The link goes under both spellings of the file name.
  const preview = {
    ...toAttachment(file),
    fileName: page.link,
    file_name: page.link,
    hash: '',
    meta: { width: 800, height: 600, image: picturePath('outdoors', page.picture) },
  }
  return createPool(demo, [...pictures, preview])
}

export function seedMoments(demo: Demo): void {
  // Oldest first, so moments are added in the order of their times: the one of 5 days ago comes
  // first, the one of 2 hours ago last. toSorted leaves the shared constant as it is for the next
  // demo.
  for (const sketch of MOMENTS.toSorted((a, b) => b.age - a.age)) {
    // A sketch without a zub belongs to the city one.
    const { createrID, age, zubID = ZUB.city, reactions = {}, comments = [] } = sketch
    const createTime = now() - age
    // The text is put into the paragraph as it stands, without escaping, so a sketch must not
    // contain characters that would break the HTML.
    const text = `<p>${sketch.text}</p>`
    const moment = addMoment(demo, { createrID, zubID, createTime, text, poolID: poolOf(demo, sketch) })
    // Object keys are strings, so the member ID is turned back into a number. The default only
    // covers the undefined that the Partial type allows.
    for (const [userID, type = like] of Object.entries(reactions))
      reactionsTo(demo, `moment:${moment.ID}`).set(Number(userID), type)
    // Must run before the past is written below, which takes the comments from this thread;
    // otherwise none of them would appear there. The moment's own time is handed over along with
    // the lines.
    seedThread(demo, threadOf(demo, poolKeyOf(moment)), createTime, comments)

    const item = toDemoItem(demo, moment)
    // Written directly instead of through a notice. The creation lists nobody as told, while each
    // comment lists those whom the moment concerns. All entries share one item, and a comment
    // keeps its own author and time, with its text quoted as plain text.
    pastOf(demo).push(
      {
        item,
        actorID: createrID,
        time: createTime,
        actionType: 'create',
        text: 'shared this',
        toldIDs: [],
      },
      ...threadOf(demo, poolKeyOf(moment)).comments.map((comment) => ({
        item,
        toldIDs: concernedBy(demo, moment),
        actorID: comment.createrID,
        time: comment.createTime,
        actionType: 'commentMoment',
        text: 'commented',
        quote: plainText(comment.text),
      })),
    )
  }
}
