/*
 * Holds the scripted talk that fills the demo's chats at the start, as plain data without chat
 * IDs, message IDs or times. The seeding turns ages and positions into times, turns counts of
 * messages back into message IDs, and creates the files, reactions and read marks. Position
 * therefore carries meaning: the first person is the creator, the last day is the latest, and a
 * line moved or inserted can change what an answer points to and which messages count as unread.
 */
import { DAY, HOUR } from '../clock'
import type { Motif } from '../files/pictures'
import { GROUP, USER, ZUB } from '../hotel/ids'
import type { Recipients } from './store'

/**
 * Short names let the lines below read like a script. The values are numeric user IDs, so
 * `@${technician}` becomes an at sign followed by a number, which the seeding passes through
 * withMentions. Each author, and each person who pins or leaves, is looked up among the chat's
 * participants, so somebody who speaks in a conversation has to belong to it as well.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, resort, sso, pin } = USER
const MINUTE = HOUR / 60

/** "@3" in a text mentions that member. */
export type Line = [
  authorID: number,
  text: string,
  more?: {
    /**
     * Spread straight into addPicture, so the order of the two has to match its parameters. A line
     * with both a picture and a file gets one pool that holds both, the picture first.
     */
    picture?: [title: string, motif: Motif]
    /** Its name, and its text. */
    file?: [name: string, text: string]
    /** How many messages back the answered one is. */
    answers?: number
    /**
     * Puts the edit time 20 seconds after the creation time. The text given here is the one after
     * the edit; no earlier wording is kept.
     */
    isEdited?: boolean
    /**
     * Marks the message as removed by its own author. It still takes its place in the list, so it
     * counts for `answers` and `unread` like any other.
     */
    isDeleted?: boolean
    /** Reaction types, by who reacted. */
    reactions?: Record<number, number>
  },
]

/**
 * One chat before it is seeded. Only the last message has a stated age; the other times are
 * counted back from it, a fixed pause between the lines of a day and whole days between the lists.
 * Whether it becomes a group follows from the people and groups: more than two people, or at least
 * one group, make it one, and otherwise it is a chat of two.
 */
export interface Conversation {
  /**
   * Pairs go without a name, and a group may too, like the one about the new check-in times. If
   * there is a photo but no name, the motif serves as the title of the picture.
   */
  name?: string
  /**
   * Falls back to ZUB.city, so only the chats of the resort set it.
   */
  zubID?: number
  /** Who started it comes first. */
  people: number[]
  /**
   * A single entry is enough to make the chat a group, even with just two people listed.
   */
  groupIDs?: Recipients['groupIDs']
  /**
   * Besides the picture, this gives the chat a feed entry saying that its creator edited name and
   * photo, dated to the moment the chat was created.
   */
  photo?: Motif
  /** How long ago the last message was. */
  age: number
  /** One list for each day, the last for the latest. */
  days: Line[][]
  /** How many of the last messages nobody but their authors has read. */
  unread?: number
  /**
   * User IDs, not membership IDs. Their pin gets the creation time of the chat, so among several
   * pinned chats the times differ with the age and length of the talk.
   */
  pinnedBy?: number[]
  /**
   * The user ID of one person who is gone by the time the demo starts. They still belong in
   * `people`, because the chat is seeded with them first. Their leaving carries the same time as
   * the last message, and its feed entry marks the end of what they may see.
   */
  leftBy?: number
}

/**
 * Reaction types by their ID. The seeding writes these numbers into the messages without the check
 * that the reaction route makes, so each has to exist among the reaction types.
 */
const like = 1
const love = 2
const celebrate = 5

/**
 * Three days, the latest at the bottom. An answer counts back over the messages already seeded:
 * the technician's offer of the spare trolley has `answers: 2`, where 1 would be the supervisor's
 * request just before it and 2 is the attendant's picture of the broken wheel. The count does not
 * stop at the start of a day, so a line added between question and answer calls for a higher
 * number.
 */
const handoverOfTheDay: Line[][] = [
  [
    [reception, 'Good morning! 18 arrivals today, 7 before two. Three rooms have asked for early check-in.'],
    [supervisor, 'Morning. We start on the third floor then, it empties first.'],
    [reception, '302, 304 and 311 would help the most.'],
    [supervisor, 'On it 👍', { reactions: { [reception]: like } }],
    [attendant, '302 is done, 304 in ten minutes.'],
    [reception, 'Perfect, the family is already in the lobby.'],
    [attendant, '304 is ready too.', { reactions: { [reception]: love, [supervisor]: like } }],
    [supervisor, 'Somebody has left a necklace in 311. It is in the lost property box at the desk.'],
    [reception, 'Thank you, I will call them.'],
    [
      manager,
      'Well done, everybody. The early arrivals were very happy.',
      { reactions: { [attendant]: love } },
    ],
  ],
  [
    [reception, 'Today is quieter: 52 arrivals, nobody before noon.'],
    [supervisor, 'Then we turn the mattresses on the fifth floor.'],
    [attendant, 'The big linen trolley has a broken wheel.', { picture: ['Trolley', 'room'] }],
    [supervisor, `@${technician} could you have a look at it before lunch?`],
    [technician, 'I will bring the spare one up and take this with me.', { answers: 2 }],
    [attendant, 'Thank you!'],
    [
      reception,
      'The group from Gothenburg wants all its rooms on one floor. Is the fourth free from one o’clock?',
    ],
    [supervisor, 'Yes, apart from 409, where the shower is being repaired.'],
    [technician, '409 will be finished by twelve.'],
    [reception, 'Then I give them the whole fourth floor.', { isEdited: true }],
    [technician, 'Shower in 409 is working again.', { picture: ['Shower 409', 'bathroom'] }],
    [supervisor, 'Checked and released.', { reactions: { [reception]: like, [technician]: like } }],
  ],
  [
    [reception, 'Morning! 74 arrivals, and two weddings on Saturday to keep in mind.'],
    [
      supervisor,
      'The cleaning plan for the weekend. Please look whether your shifts are right.',
      { file: ['Cleaning plan weekend.csv', 'Floor;Team\n3;Amara, Mia\n4;Daria, Fatima\n'] },
    ],
    [attendant, 'Mine are fine.'],
    [attendant, 'Could I swap Sunday with Mia? She has agreed.', { answers: 2 }],
    [supervisor, 'No problem, I have changed it.'],
    [reception, 'Wrong chat, sorry', { isDeleted: true }],
    [reception, 'The guest in 207 would like feather-free pillows from tonight.'],
    [attendant, 'I have two on my trolley, I will drop them off now.'],
    [manager, `@${reception} the tour operator has confirmed the late departure for 401 to 404.`],
    [reception, 'I have put it in. Housekeeping, please do those rooms last.'],
    [supervisor, 'Will do.', { reactions: { [manager]: like } }],
    [attendant, '305 has no water pressure in the basin.'],
    [technician, `@${attendant} on my way.`],
  ],
]

/**
 * The seeding walks this list from its end to its start, so the entry at the bottom is created
 * first and the one at the top last. Moving an entry therefore changes the order of creation,
 * while the times shown depend on `age` alone. Most of the chats include the manager; the last two
 * are between other colleagues, so their lists differ from the manager's.
 */
export const conversations: Conversation[] = [
  {
    name: 'Rooms of the day',
    people: [supervisor, manager, reception, technician, attendant],
    photo: 'room',
    age: 4 * MINUTE,
    days: handoverOfTheDay,
    unread: 3,
    pinnedBy: [manager, reception],
  },
  {
    people: [reception, manager],
    age: 11 * MINUTE,
    days: [
      [
        [manager, 'How did the inspection at the front desk go?'],
        [reception, 'Very well, they only asked for a second sign at the emergency exit.'],
      ],
      [
        [reception, 'Mrs Lindqvist has arrived early and would love to say hello to you.'],
        [reception, 'She is having coffee on the terrace.', { picture: ['Terrace', 'outdoors'] }],
      ],
    ],
    unread: 2,
  },
  {
    people: [dispatcher, manager],
    age: 42 * MINUTE,
    days: [
      [
        [dispatcher, 'The lift company can come on Tuesday at eight.'],
        [manager, 'Good. Please tell the front desk, so that they can warn the guests.'],
        [dispatcher, 'Done.', { reactions: { [manager]: like } }],
        [
          dispatcher,
          'This is their offer for the new sensor.',
          { file: ['Offer lift sensor.txt', 'One levelling sensor, fitted: 480 EUR\n'] },
        ],
        [manager, 'Approved. Thank you for being so quick about it.'],
      ],
    ],
  },
  {
    name: 'Heads of department',
    people: [manager, dispatcher, supervisor, sso],
    age: 95 * MINUTE,
    days: [
      [
        [manager, 'We meet at ten tomorrow instead of nine.'],
        [sso, 'Fine with me. I bring the figures for October.', { reactions: { [manager]: like } }],
        [supervisor, 'I may be five minutes late.'],
      ],
      [
        [sso, 'Occupancy is at 91 percent, our best October so far! 🎉'],
        [
          manager,
          'Congratulations to all of you!',
          { reactions: { [sso]: celebrate, [supervisor]: celebrate } },
        ],
        [
          dispatcher,
          'Here is what other houses do about energy: <a href="https://www.green-hotels.example/heating">https://www.green-hotels.example/heating</a>',
        ],
        [manager, 'Let us talk about that next week.'],
      ],
    ],
    pinnedBy: [manager],
  },
  {
    name: 'Maintenance on call',
    people: [dispatcher, technician, manager],
    groupIDs: [GROUP.maintenance],
    age: 2 * HOUR,
    days: [
      [
        [technician, 'The boiler in the basement showed an error last night. I reset it.'],
        [dispatcher, 'Which one?'],
        [technician, 'E17. It has been running without trouble since.', { answers: 2 }],
        [dispatcher, 'I will have it checked anyway.'],
      ],
    ],
  },
  {
    people: [supervisor, manager],
    age: 3 * HOUR,
    days: [
      [
        [supervisor, 'Could we order ten more bathrobes in large? We ran out twice this week.'],
        [manager, 'Of course, please send me the number of the article.'],
        [supervisor, 'I will look it up after my round.'],
      ],
    ],
  },
  {
    name: 'Silberbucht and Lindenkai',
    zubID: ZUB.resort,
    people: [resort, manager, dispatcher],
    photo: 'outdoors',
    age: 5 * HOUR,
    days: [
      [
        [resort, 'The pool is heated from Friday. If your guests ask for a day trip, we have room.'],
        [manager, 'Lovely! We will put it on the screen in the lobby.', { reactions: { [resort]: love } }],
        [resort, 'This is how it looks right now.', { picture: ['The bay this morning', 'outdoors'] }],
      ],
    ],
    unread: 1,
  },
  {
    zubID: ZUB.resort,
    people: [resort, manager],
    age: DAY,
    days: [
      [
        [manager, 'Do you have a spare laundry trolley?'],
        [resort, 'Two, even. I can send one with the van on Thursday.'],
        [manager, 'You are a star ⭐'],
      ],
    ],
  },
  {
    people: [manager, sso],
    age: DAY + 4 * HOUR,
    days: [
      [
        [sso, 'The portal has accepted the new rates.'],
        [manager, 'Then we can open the dates in spring.'],
      ],
    ],
  },
  {
    name: 'Summer party',
    people: [manager, reception, attendant, technician, supervisor, sso, pin],
    groupIDs: [GROUP.kitchen],
    age: 2 * DAY,
    days: [
      [
        [manager, 'Who helps with the summer party? We need somebody for the music and for the grill.'],
        [
          technician,
          'I do the grill.',
          { reactions: { [manager]: celebrate, [reception]: like, [attendant]: like } },
        ],
        [reception, 'I have a good list of songs 🎶'],
        [attendant, 'And I bring my jollof rice.', { reactions: { [technician]: love, [manager]: love } }],
      ],
    ],
  },
  {
    people: [technician, manager],
    age: 3 * DAY,
    days: [
      [
        [manager, 'Thank you for staying late yesterday.'],
        [technician, 'You are welcome. The guests were very patient.'],
      ],
    ],
  },
  {
    people: [manager, supervisor, reception],
    age: 5 * DAY,
    days: [
      [
        [manager, 'Shall we try the new check-in times from next month on?'],
        [supervisor, 'For us that works.'],
        [reception, 'For us too.'],
      ],
    ],
  },
  {
    name: 'Opening of the rooftop bar',
    people: [sso, manager, dispatcher],
    age: 40 * DAY,
    days: [
      [
        [sso, 'The bar closes for good at the end of the month.'],
        [dispatcher, 'I will take the furniture down to the cellar.'],
      ],
    ],
    leftBy: manager,
  },
  {
    people: [attendant, supervisor],
    age: 25 * MINUTE,
    days: [
      [
        [supervisor, 'How far are you on the third floor?'],
        [attendant, 'Four rooms to go.'],
        [supervisor, 'Great. Mia comes to help you at one.'],
      ],
    ],
    unread: 1,
  },
  {
    people: [technician, reception],
    age: 50 * MINUTE,
    days: [
      [
        [reception, 'The printer at the desk is jammed again.'],
        [technician, 'I am there in five minutes.'],
      ],
    ],
  },
]
