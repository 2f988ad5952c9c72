/*
 * Returns the ideas that the demo starts with, as sketches that hold both the post and what has
 * happened to it since. seedPosts calls ideas() and hands each sketch to add, which takes out
 * photos, likes, readers, state and comments and gives the rest to addPost. What a sketch leaves
 * out falls back there: ZUB.city for zubID, 1 for readPublic, and a yellow status when there is no
 * state. The list is a function, so the times are worked out at the call and not when the module
 * loads. IDs are given in array order, so moving an entry changes the IDs of its neighbours.
 */
import { GROUP, USER, ZUB } from '../../hotel/ids'
import { groups, hoursAgo } from '../../tasks/seed/sketch'
import { IDEA_CATEGORY } from '../ideaCategories'
import type { PostSketch } from './sketch'

/**
 * These member IDs serve as authors, likers, readers and writers of comments. The author is left
 * out of readBy, because addPost already enters a read time for createrID. In a state the colour
 * comes before the reason, and in a comment the writer before the text. The first six entries are
 * 149, 122, 103, 73, 45 and 7 hours old: 24 * 6 + 5 makes 149. A new one keeps that order if its
 * age fits between its neighbours.
 */
const { manager, reception, technician, attendant, supervisor, dispatcher, privacy, resort } = USER

/** Oldest first. */
export const ideas = (): PostSketch[] => [
  {
    title: 'Refill bottles in place of small ones',
    createrID: attendant,
    createTime: hoursAgo(24 * 6 + 5),
    categoryID: IDEA_CATEGORY.green,
    readPublic: 2,
    text: `<p>We throw away about two hundred half-full shampoo bottles a day. Dispensers on the wall would save that, and
      ten minutes on every floor.</p>`,
    photos: [['A dispenser', 'bathroom']],
    state: ['green', '<p>All bathrooms have dispensers since Monday. Thank you, Amara!</p>'],
    likedBy: [manager, reception, supervisor, dispatcher],
    readBy: [manager, reception, supervisor, dispatcher],
    comments: [
      [dispatcher, 'We can fit twelve a day, without drilling.'],
      [attendant, 'The guests already ask where they can buy the soap.'],
    ],
  },
  {
    title: 'A screen with waiting times in the lobby',
    createrID: reception,
    createTime: hoursAgo(24 * 5 + 2),
    categoryID: IDEA_CATEGORY.guests,
    readPublic: 2,
    text: '<p>Guests would see when their room is ready, and could have a coffee meanwhile.</p>',
    state: ['red', '<p>The screen would show room numbers, which we must not do.</p>'],
    readBy: [manager, supervisor],
  },
  {
    title: 'Swap shifts in the app',
    createrID: privacy,
    createTime: hoursAgo(24 * 4 + 7),
    categoryID: IDEA_CATEGORY.team,
    readPublic: 2,
    text: '<p>Today we write on the paper plan, and nobody can read it by Thursday.</p>',
    state: ['orange', '<p>A good idea. We look at it once the new rota has settled in.</p>'],
    likedBy: [reception, attendant, technician],
    readBy: [manager, reception, technician],
    comments: [[technician, 'Yes please. The plan has been through the washing machine twice.']],
  },
  {
    title: 'Motion sensors for the corridor lights',
    createrID: technician,
    createTime: hoursAgo(24 * 3 + 1),
    categoryID: IDEA_CATEGORY.savings,
    recipients: groups(GROUP.maintenance, GROUP.management),
    text: `<p>The lights on the upper floors burn all night for three people. With sensors they would pay for themselves
      within a year.</p><ul><li>24 sensors on two floors</li><li>One day of work each</li></ul>`,
    state: ['blue', '<p>Tobias has ordered the sensors. The fourth floor comes first.</p>'],
    likedBy: [dispatcher, manager],
    readBy: [dispatcher, manager],
  },
  {
    title: 'A quieter breakfast room',
    createrID: reception,
    createTime: hoursAgo(45),
    categoryID: IDEA_CATEGORY.guests,
    readPublic: 2,
    text: `<p>Every morning somebody asks for a table away from the coffee machine. It is loud because it stands on the
      tiles.</p><p>Could we move it into the niche beside the kitchen door? There is water and power already.</p>`,
    photos: [['The niche beside the door', 'room']],
    likedBy: [privacy, supervisor, attendant],
    readBy: [privacy, supervisor, attendant],
    comments: [
      [privacy, 'The service team would be glad: it is also three steps shorter.'],
      [technician, 'I can have a look at the drain tomorrow.'],
    ],
  },
  {
    title: 'Umbrellas to borrow at the door',
    createrID: supervisor,
    createTime: hoursAgo(7),
    categoryID: IDEA_CATEGORY.guests,
    readPublic: 2,
    text: '<p>We have forty in the lost property. A stand with our logo would do.</p>',
    likedBy: [reception],
    readBy: [reception],
  },
  {
    title: 'Yoga on the beach at sunrise',
    zubID: ZUB.resort,
    createrID: resort,
    createTime: hoursAgo(50),
    categoryID: IDEA_CATEGORY.resort,
    readPublic: 2,
    text: '<p>Twice a week, with tea afterwards.</p>',
  },
]
