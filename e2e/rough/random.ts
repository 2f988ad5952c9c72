/** Draws the same from the same words, whatever else has been drawn meanwhile. */
export class Random {
  private state: number

  constructor(...seed: (string | number)[]) {
    this.state = 2166136261
    for (const letter of seed.join()) this.state = Math.imul(this.state ^ letter.charCodeAt(0), 16777619)
  }

  /** From 0 up to 1. */
  next(): number {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  chance(share: number): boolean {
    return this.next() < share
  }

  pick<Item>(list: readonly Item[]): Item {
    const item = list[Math.floor(this.next() * list.length)]
    if (item === undefined) throw new Error('There is nothing to pick from')
    return item
  }

  /** One of the rows, each as often as its `weight` says. */
  weighted<Row extends { weight: number }>(rows: readonly Row[]): Row {
    let left = this.next() * rows.reduce((sum, { weight }) => sum + weight, 0)
    return rows.find(({ weight }) => (left -= weight) < 0) ?? this.pick(rows)
  }
}
