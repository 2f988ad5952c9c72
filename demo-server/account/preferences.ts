import { defineState, type Demo } from '../state'

const pushType = (type: string, label: string, active = true) => ({ type, label, active })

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
        tasks: {
          types: {
            assigned: pushType('taskAssigned', 'Assigned to me'),
            done: pushType('taskDone', 'Completed', false),
          },
        },
        repairs: {
          types: {
            created: pushType('repairCreated', 'New repair orders'),
            urgent: pushType('repairUrgent', 'Urgent repair orders'),
          },
        },
        chat: {
          types: {
            message: pushType('chatMessage', 'New messages'),
            mention: pushType('chatMention', 'Mentions'),
            reaction: pushType('chatReaction', 'Reactions', false),
          },
        },
        comments: {
          types: {
            added: pushType('commentAdded', 'New comments'),
            mentioned: pushType('mentioned', 'Mentions'),
          },
        },
      },
      muteZubs: new Array<number>(),
    },
    mail: {
      newsletter: false,
      htmlFormat: true,
      dailySummary: { active: false, time: 0 },
      Tasks: { assigned: true, comments: false },
      Repairs: { assigned: true, comments: false },
      'Guest request': { assigned: false, comments: false },
    },
  }
}

const allPreferences = defineState(() => new Map<number, ReturnType<typeof seedPreferences>>())

/** How a member wants to be told of things. */
export function preferencesOf(demo: Demo, userID: number) {
  const preferences = allPreferences(demo).get(userID) ?? seedPreferences()
  allPreferences(demo).set(userID, preferences)
  return preferences
}
