/*
 * Returns the news that the demo starts with, as sketches for add in seedPosts, which turns each
 * into a stored post with its pictures, likes, poll and comments. An entry reaches its readers
 * either through readPublic: 2, for everybody, or through recipients, in which case addPost leaves
 * readPublic at 1. The sketches are built anew at each call, so times and most audiences are
 * fresh, while the member IDs and the house audience are made once when the module loads. Only one
 * entry carries a poll, and only one has an end of its own, set with deactivate and deactivateOn
 * together.
 */
import { GROUP, USER, ZUB } from '../../hotel/ids'
import { groups, hoursAgo, onDay } from '../../tasks/seed/sketch'
import type { PostSketch } from './sketch'

/**
 * The same IDs appear as authors, readers, likers and voters, so a member must keep one meaning
 * throughout an entry. In the party poll each answer lists its voters, and a member may stand
 * under as many answers as choice allows. There choice is 2: attendant votes for bowling and for
 * the boat, reception, technician and supervisor vote once, which makes five votes from four
 * members. An answer without votes still needs its empty array, because seedPoll maps over it.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, privacy, resort } = USER
/**
 * An audience of six groups, for news that concerns the house but is not marked readPublic: 2. It
 * is built once and the spreads in add and addPost copy only the outer object, so the stored post
 * holds this very audience. Code that changed post.recipients in place would change it here as
 * well, and the next call of news() would start from the changed one. Replacing the whole
 * recipients object of a post does no harm. The other entries call groups(...) within the function
 * and get their own audience each time.
 */
const house = groups(
  GROUP.frontOffice,
  GROUP.housekeeping,
  GROUP.maintenance,
  GROUP.kitchen,
  GROUP.service,
  GROUP.management,
)

/** Oldest first. */
export const news = (): PostSketch[] => [
  {
    title: 'Welcome to our new trainees',
    createrID: manager,
    createTime: hoursAgo(24 * 6 + 3),
    readPublic: 2,
    text: `<p>Three new colleagues have started this week: <b>Lina</b> at the front desk, <b>Emre</b> in the kitchen and
      <b>Daria</b> in housekeeping.</p><p>They will see every department within the next month. Please take a minute, say
      hello and show them where the good coffee is.</p>`,
    tags: 'team',
    likedBy: [reception, technician, attendant, supervisor, dispatcher],
    readBy: [reception, technician, attendant, supervisor, dispatcher],
    comments: [[supervisor, 'Daria already knows all the floor trolleys by name. Welcome!']],
  },
  {
    title: 'New uniforms for housekeeping',
    createrID: supervisor,
    createTime: hoursAgo(24 * 5 + 6),
    recipients: groups(GROUP.housekeeping),
    text: `<p>The new tunics are here. They are lighter, have two deep pockets and can be washed at 60 degrees.</p>
      <ul><li>Try yours on in the linen room until Thursday.</li><li>Hand in the old ones washed.</li>
      <li>If the size is wrong, leave a note with your name in the box.</li></ul>`,
    photos: [['The new tunics', 'room']],
    likedBy: [attendant],
    readBy: [attendant, manager],
    comments: [
      [attendant, 'Finally pockets that fit the phone!'],
      [supervisor, 'And a pen.', { isReply: true }],
    ],
  },
  {
    title: 'What shall we do for the staff party?',
    createrID: manager,
    createTime: hoursAgo(24 * 4 + 2),
    readPublic: 2,
    text: `<p>It has been a long season, and you have earned an evening out. The hotel pays.</p>
      <p>Please vote below. The date will follow as soon as we know where we are going.</p>`,
    tags: 'team,party',
    photos: [
      ['The boat', 'outdoors'],
      ['The bowling alley', 'room'],
    ],
    likedBy: [reception, technician, attendant, privacy],
    readBy: [reception, technician, attendant, supervisor, privacy],
    poll: {
      title: 'Where do we go?',
      text: 'Pick up to two.',
      choice: 2,
      answers: [
        ['Bowling and pizza', [reception, attendant]],
        ['A boat trip', [technician, supervisor, attendant]],
        ['A cooking class', []],
      ],
    },
    comments: [
      [technician, 'Boat! I can even repair the engine.'],
      [reception, 'Somebody has to stay at the desk. Can we draw lots?'],
      [manager, 'The resort sends two colleagues to cover the evening.', { isReply: true }],
    ],
  },
  {
    title: 'The bar closes for painting',
    createrID: dispatcher,
    createTime: hoursAgo(24 * 3 + 5),
    recipients: groups(GROUP.frontOffice, GROUP.service, GROUP.maintenance),
    deactivate: 'datetime',
    deactivateOn: onDay(4, 18),
    text: `<p>The painters need the bar for two days. Please send guests to the lobby lounge, which serves the same
      drinks until midnight.</p><p>The terrace stays open.</p>`,
    readBy: [reception, technician],
  },
  {
    title: 'Breakfast scores 9.4, our best month ever',
    createrID: manager,
    createTime: hoursAgo(49),
    recipients: house,
    text: `<p>Our guests have rated breakfast <b>9.4 out of 10</b>. That is the best month since we opened.</p>
      <p>What they praised most:</p><ol><li>The warm bread</li><li>How quickly tables were cleared</li>
      <li>That somebody remembered their name</li></ol><p>Thank you to the kitchen and to the service team. There is
      cake in the staff room.</p>`,
    photos: [['Breakfast on the terrace', 'outdoors']],
    likedBy: [reception, attendant, supervisor, privacy],
    readBy: [reception, supervisor, privacy],
    comments: [[privacy, 'I will tell the morning shift. They will not leave a crumb.']],
  },
  {
    title: 'Winter tyres for the hotel van',
    createrID: dispatcher,
    createTime: hoursAgo(28),
    recipients: groups(GROUP.frontOffice, GROUP.maintenance),
    text: `<p>The van is at the garage tomorrow from eight to ten. Please book a taxi for transfers in that time and
      charge it to maintenance.</p>`,
    readBy: [technician],
  },
  {
    title: 'Fire drill on Thursday',
    createrID: manager,
    createTime: hoursAgo(5),
    readPublic: 2,
    text: `<p>The alarm will sound at <b>10:30</b>. It is a drill, but please act as if it were not.</p>
      <ul><li>Leave by the nearest stairs, never by the lift.</li><li>Knock on every door on your way.</li>
      <li>Meet at the assembly point in the yard and give your name to Tobias.</li></ul>
      <p>Front desk tells our guests the evening before. There is a text ready in the handbook.</p>`,
    tags: 'safety',
    readBy: [dispatcher],
    likedBy: [dispatcher],
    comments: [[dispatcher, 'I bring the list of names and the loudspeaker.']],
  },
  {
    title: 'The summer menu is coming',
    createrID: manager,
    createTime: onDay(3, 9),
    recipients: groups(GROUP.kitchen, GROUP.service),
    text: '<p>Tasting for everybody who serves it: next week, before the evening shift.</p>',
  },
  {
    title: 'The outdoor pool opens on Saturday',
    zubID: ZUB.resort,
    createrID: resort,
    createTime: hoursAgo(30),
    readPublic: 2,
    text: '<p>The water has 24 degrees. Towels are at the beach bar.</p>',
    photos: [['The pool', 'outdoors']],
  },
]
