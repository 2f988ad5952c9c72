import type { Line } from '../../comments/seed'
import type { Motif } from '../../files/pictures'
import type { NewPost } from '../store'

/** A post of the seed: what it says, and what has happened to it since. */
export interface PostSketch extends Omit<NewPost, 'kind' | 'zubID' | 'likes' | 'status'> {
  zubID?: number
  photos?: [title: string, motif: Motif][]
  comments?: Line[]
  likedBy?: number[]
  /** Besides its author. */
  readBy?: number[]
  poll?: { title: string; text?: string; choice?: number; answers: [text: string, voterIDs: number[]][] }
  state?: [color: string, reason: string]
  hasChecklist?: boolean
  /** What a guest and the hotel have written to each other. */
  guestTalk?: Line[]
}
