/*
 * Puts a change of a group chat into words. `namedIn` tells whose names are needed, and `feedText`
 * builds the sentence from names that the caller has found, so neither looks anything up.
 */
import { t } from '@/i18n/lang'
import type { ChatFeedEntryRecord } from '../../core/feedRecord'

/**
 * Both have to be given, though a sentence uses one of them at most.
 */
interface Names {
  /** The acting member, or the group through which others came or went. */
  actor: string
  /** The only one who came or went. */
  participant: string
}

/** The participants whose names the line and its list show. */
export function namedIn({ isByGroup, actionByID, participants }: ChatFeedEntryRecord): number[] {
  // Through a group, the group's name takes the place of the acting member, who is then left out.
  // If 7 adds 3 and 4 this gives 7, 3, 4, and through a group 3, 4.
  return isByGroup ? participants : [actionByID, ...participants]
}

/** One change of a group, in words. */
export function feedText({ feedType, isByGroup, participants }: ChatFeedEntryRecord, names: Names): string {
  const byActor = { '%userName': names.actor }
  const count = { '%participantsCount': participants.length }
  const one = { '%userName': names.participant }
  // An empty list is not one either and reads as 0 users.
  const isOne = participants.length === 1
  switch (feedType) {
    case 'editedNameAndPhoto':
      return t('%userName edited the group chat name and photo.', 'chat', byActor)
    case 'groupNameEdit':
      return t('%userName edited the group chat name.', 'chat', byActor)
    case 'groupPhotoEdit':
      return t('%userName edited the group chat photo.', 'chat', byActor)
    // Whoever leaves is the actor here, not a participant.
    case 'left':
      return t('%userName has left the chat.', 'chat', byActor)
    case 'added':
      // Comes before the question of a single participant: through a group even one person is
      // counted and not named, as `actor` then holds the group's name.
      if (isByGroup) {
        return t('%participantsCount users were added to the chat via the group %groupName.', 'chat', {
          ...count,
          '%groupName': names.actor,
        })
      }
      return isOne
        ? t('%userName was added to the chat.', 'chat', one)
        : t('%participantsCount users were added to the chat.', 'chat', count)
    case 'removed':
      if (isByGroup) {
        return t('%participantsCount users were removed from the chat via the group %groupName.', 'chat', {
          ...count,
          '%groupName': names.actor,
        })
      }
      return isOne
        ? t('%userName was removed from the chat.', 'chat', one)
        : t('%participantsCount users were removed from the chat.', 'chat', count)
  }
}
