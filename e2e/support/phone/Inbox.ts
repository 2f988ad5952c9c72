import { expect } from '@playwright/test'

/** What the app has asked of a fake and a test has not dealt with yet. */
export class Inbox<Entry> {
  private readonly entries: Entry[] = []

  add(entry: Entry): void {
    this.entries.push(entry)
  }

  /** Waits for the oldest matching entry and takes it out. */
  async take(description: string, matches: (entry: Entry) => boolean): Promise<Entry> {
    await expect.poll(() => this.entries.some(matches), `the app asks for ${description}`).toBe(true)
    const [entry] = this.entries.splice(this.entries.findIndex(matches), 1)
    if (entry === undefined) throw new Error(`No ${description} is waiting`)
    return entry
  }
}
