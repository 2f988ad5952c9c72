/*
 * Keeps each member's push and mail settings in a map by userID. Nobody is entered in advance:
 * preferencesOf makes a set from seedPreferences at the first call for a member and gives that
 * same object from then on. Callers change the object itself, and there is no separate step for
 * saving.
 */
import { mark } from '../lang'
import { defineState, type Demo } from '../state'

/**
 * A notification starts switched on unless the third argument says otherwise, as for taskDone and
 * chatReaction.
 */
const pushType = (type: string, label: string, active = true) => ({ type, label, active })

/** The client shows the name of a group with a capital letter. */
const pushGroup = (title: string, types: Record<string, ReturnType<typeof pushType>>) => ({
  [title.toLowerCase()]: { types },
})

/**
 * These keys are what user/setSingleEmailSetting takes as key2 to write a single flag.
 */
const mailsOf = (assigned: boolean, comments: boolean) => ({
  [mark('assigned', 'user')]: assigned,
  [mark('comments', 'user')]: comments,
})

/**
 * Builds new objects at each call; with one shared constant, a member who turns off the sound
 * would turn it off for everyone.
 */
function seedPreferences() {
  return {
    push: {
      switch: true,
      vibration: true,
      sound: true,
      timer: {
        start: 6,
        end: 22,
        weekdays: { 1: true, 2: true, 3: true, 4: true, 5: true, 6: true, 7: true },
      },
      types: {
        ...pushGroup(mark('Tasks', 'header'), {
          assigned: pushType('taskAssigned', mark('Assigned to me', 'user')),
          done: pushType('taskDone', mark('Completed', 'user'), false),
        }),
        ...pushGroup(mark('Repairs', 'header'), {
          created: pushType('repairCreated', mark('New repair orders', 'user')),
          urgent: pushType('repairUrgent', mark('Urgent repair orders', 'user')),
        }),
        ...pushGroup(mark('Chat', 'header'), {
          message: pushType('chatMessage', mark('New messages', 'chat')),
          mention: pushType('chatMention', mark('Mentions', 'chat')),
          reaction: pushType('chatReaction', mark('Reactions', 'chat'), false),
        }),
        ...pushGroup(mark('Comments', 'header'), {
          added: pushType('commentAdded', mark('New comments', 'user')),
          mentioned: pushType('mentioned', mark('Mentions', 'user')),
        }),
      },
      muteZubs: new Array<number>(),
    },
    mail: {
      newsletter: false,
      htmlFormat: true,
      dailySummary: { active: false, time: 0 },
      [mark('Tasks', 'user')]: mailsOf(true, false),
      [mark('Repairs', 'user')]: mailsOf(true, false),
      [mark('Guest request', 'user')]: mailsOf(false, false),
    },
  }
}

const allPreferences = defineState(() => new Map<number, ReturnType<typeof seedPreferences>>())

/** How a member wants to be told of things. */
export function preferencesOf(demo: Demo, userID: number) {
  const preferences = allPreferences(demo).get(userID) ?? seedPreferences()
  // Without this, a caller's change to a fresh set would be lost by the next call. For a member
  // already known it puts the same object back.
  allPreferences(demo).set(userID, preferences)
  return preferences
}
