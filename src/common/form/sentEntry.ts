/** An entry of which the member can say whether it is what they have just sent. */
export interface SentEntry<Saved = unknown> {
  ID: number
  title: string
  place?: string
  /** When it was made, in Unix seconds. */
  time?: number
  saved: Saved
}
