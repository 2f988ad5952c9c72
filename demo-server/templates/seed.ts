/*
 * Fills a demo with sample templates and one unfinished draft. Each sketch is split in two: its
 * content becomes a hidden task made by addTask, and its description, category and options go into
 * a template record that points to that task. The hidden task has to come first, because the
 * record needs its taskID. The draft at the end is built by hand, since its task and its record
 * are both marked as drafts.
 */
import type { TemplateOptions } from '@/common/templates/templateRecord'
import { CALENDAR } from '../calendar/calendars'
import { seedChecklist } from '../checklists/seed'
import { zubOf } from '../hotel/hotel'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { TEMPLATE_CATEGORIES } from '../reference/categories'
import { TASK_CATEGORY } from '../reference/typeTrees'
import type { Demo } from '../state'
import { groups, hoursAgo, members } from '../tasks/seed/sketch'
import { addTask } from '../tasks/store'
import type { NewTask } from '../tasks/task'
import { addTemplate } from './store'

/**
 * Fields inherited from NewTask describe the hidden task and are passed on to it. The ones
 * declared here are meant for the template record, with the title going to both.
 */
interface TemplateSketch extends Partial<Omit<NewTask, 'options'>> {
  kind: 'task' | 'walk' | 'inspection' | 'calendar'
  title: string
  description: string
  /** The position of its category among those of the kind, from 1; 0 for none. */
  category: number
  /**
   * Times of day and lengths are in minutes: 10 * 60 is the 10:00 of the linen count, and a
   * timeUntilEnd of 120 is the two hours of the training.
   */
  options?: TemplateOptions
}

/**
 * A function rather than a constant, because the walk and the inspection create their checklists
 * in the given demo while the list is being built. Calling it twice would seed them twice.
 */
const sketches = (demo: Demo): TemplateSketch[] => [
  {
    kind: 'task',
    title: 'Prepare a VIP arrival',
    description: 'Flowers, welcome card and a last look at the room',
    category: 1,
    text: '<p>Place the flowers and the signed welcome card, then check the room once more.</p>',
    priority: 'high',
    categoryID: TASK_CATEGORY.frontOffice + 1,
    realRecipients: groups(GROUP.frontOffice),
    options: { timeUntilDeadline: 14 * 60, daysUntilDeadline: 1 },
  },
  {
    kind: 'task',
    title: 'Count the linen stock',
    description: 'Every Monday and Thursday at 10:00',
    category: 1,
    text: '<p>Count sheets, duvet covers and towels in both linen rooms.</p>',
    categoryID: TASK_CATEGORY.housekeeping + 2,
    realRecipients: groups(GROUP.housekeeping),
    options: {
      timeUntilDeadline: 10 * 60,
      repeatType: 'weekly',
      rate: 1,
      dayOfWeek: [1, 4],
      prioritizeRepeatOptions: true,
    },
  },
  {
    kind: 'task',
    title: 'Welcome a new colleague',
    description: 'Name badge, locker, tour of the house',
    category: 2,
    text: '<ul><li>Name badge and uniform</li><li>Locker key</li><li>Tour of the house</li></ul>',
    realRecipients: members(USER.manager),
  },
  {
    kind: 'walk',
    title: 'Night round',
    description: 'Doors, garage and plant rooms',
    category: 1,
    realRecipients: groups(GROUP.nightAudit),
    checklistID: seedChecklist(demo, 'walk'),
  },
  {
    kind: 'inspection',
    title: 'Room inspection',
    description: 'Before a room goes back on sale',
    category: 1,
    realRecipients: members(USER.supervisor),
    checklistID: seedChecklist(demo, 'inspection'),
  },
  {
    kind: 'calendar',
    title: 'Training',
    description: 'Two hours in the seminar room, next week',
    category: 2,
    text: '<p>Please be there five minutes early, and bring something to write with.</p>',
    locExtra: 'Seminar room',
    realRecipients: groups(GROUP.frontOffice, GROUP.housekeeping),
    options: {
      calendarID: CALENDAR.training,
      participation: true,
      remindRecipients: '60',
      timeUntilStart: 14 * 60,
      timeUntilEnd: 120,
      daysUntilStart: 7,
    },
  },
  {
    kind: 'task',
    zubID: ZUB.resort,
    title: 'Set up the beach',
    description: 'Loungers, parasols and towels',
    category: 0,
    realRecipients: groups(GROUP.resortService),
  },
]

export function seedTemplates(demo: Demo): void {
  for (const [index, sketch] of sketches(demo).entries()) {
    // Whatever is not named here stays in content and reaches addTask, so a new field of NewTask
    // needs no change in this loop. Sketches without a zubID belong to the city.
    const { kind, description, category, options = {}, zubID = ZUB.city, ...content } = sketch
    // Spreads the ages ten days apart in the order of the list: the first sketch is 90 days old,
    // the seventh 30. From index 10 on, the hours would turn negative.
    const createTime = hoursAgo(24 * (90 - index * 10))
    // The type follows from the kind: 'walk' gives 'WALK_TEMPLATE'.
    const type = `${kind.toUpperCase()}_TEMPLATE`
    const item = addTask(demo, { zubID, type, createrID: USER.manager, createTime, ...content })
    // The category ID counts on from the first entry of the kind's range, and the resort's lie 500
    // higher. The beach template, with category 0, therefore gets that first ID plus 500.
    const { ID } = addTemplate(demo, {
      itemType: kind,
      itemID: item.taskID,
      zubID,
      ownerID: USER.manager,
      isDraft: false,
      title: content.title,
      description,
      createTime,
      options,
      categoryID: TEMPLATE_CATEGORIES[kind][0] + category + (zubID === ZUB.resort ? 500 : 0),
    })
    // The resort's template becomes the default for its tasks. With several resort sketches the
    // last would win, whatever its kind.
    if (zubID === ZUB.resort) zubOf(demo, zubID).defaultTaskTemplate = ID
  }

  const createTime = hoursAgo(20)
  const unfinished = addTask(demo, {
    zubID: ZUB.city,
    type: 'TASK_TEMPLATE',
    isDraft: true,
    createrID: USER.manager,
    createTime,
    title: 'Plan the staff summer party',
    text: '<p>Ask the kitchen about a barbecue on the terrace.</p>',
    categoryID: TASK_CATEGORY.events,
    realRecipients: members(USER.reception),
  })
  // The working title is kept in the hidden task and reaches the owner through the draft that
  // toWire attaches. The options name no originalPostID, as this draft does not edit an existing
  // item.
  addTemplate(demo, {
    itemType: 'task',
    itemID: unfinished.taskID,
    zubID: ZUB.city,
    ownerID: USER.manager,
    isDraft: true,
    title: '',
    description: '',
    categoryID: 0,
    createTime,
    options: { isDraft: true, deadlineOption: 'none', tmFields: {} },
  })
}
