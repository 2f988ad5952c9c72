/*
 * Reads the server's table of rights per role into plain booleans and looks up one role in it.
 * Whatever is missing or malformed, from a single flag to the whole table, comes out as not
 * allowed.
 */
import { isRecord } from '@/lib/wire'

/** What a member may do in a chat by their role. */
export interface ChatRights {
  editChat: boolean
  addParticipant: boolean
  removeParticipant: boolean
  makeManager: boolean
  deleteForeignMessage: boolean
}

/** By `chatRightID`. */
export type ChatRightsTable = Record<string, ChatRights>

function toChatRights(wire: unknown): ChatRights {
  // Exactly 'Y' grants a right; true, 1 or 'y' do not.
  const may = (flag: keyof ChatRights) => isRecord(wire) && wire[flag] === 'Y'
  return {
    editChat: may('editChat'),
    addParticipant: may('addParticipant'),
    removeParticipant: may('removeParticipant'),
    makeManager: may('makeManager'),
    deleteForeignMessage: may('deleteForeignMessage'),
  }
}

export function toChatRightsTable(wire: unknown): ChatRightsTable {
  const entries = Object.entries(isRecord(wire) ? wire : {})
  return Object.fromEntries(entries.map(([chatRightID, rights]) => [chatRightID, toChatRights(rights)]))
}

/** Nothing is allowed until the table is there. */
export function chatRightsOf(
  table: ChatRightsTable | undefined,
  chatRightID: number | undefined,
): ChatRights {
  // Object keys are strings, hence `String`. An undefined ID looks up 'undefined', finds no entry
  // and gets rights that are all false.
  return table?.[String(chatRightID)] ?? toChatRights(null)
}
