import { defineState, type Demo } from '../state'

interface Block {
  ID: number
  userID: number
  blockedUserID: number
}

export const blocksOf = defineState((): { lastID: number; all: Block[] } => ({ lastID: 0, all: [] }))

/** Whether the viewer has chosen not to see what the author writes. */
export function hasBlocked(demo: Demo, viewerID: number, authorID: number): boolean {
  return blocksOf(demo).all.some((block) => block.userID === viewerID && block.blockedUserID === authorID)
}
