/*
 * Wraps loosely typed request data and hands out checked values. Each reader looks into the same
 * raw record, and nested readers wrap their part in a new Fields. A value that does not fit leads
 * to the fallback where one is given, otherwise to badRequest.
 */
import { badRequest } from './refusals'

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads a request's body, query or path. A field read without a fallback is required. */
export class Fields {
  readonly raw: Record<string, unknown>

  /**
   * A list, null or plain value becomes an empty record, so the complaint comes when a required
   * field is read.
   */
  constructor(source: unknown) {
    this.raw = isRecord(source) ? source : {}
  }

  /**
   * 0 and false count as present.
   */
  has(name: string): boolean {
    return this.raw[name] != null && this.raw[name] !== ''
  }

  text(name: string, fallback?: string): string {
    const value = this.raw[name]
    if (typeof value === 'string' || typeof value === 'number') return String(value)
    return fallback ?? badRequest(`${name} must be a text`)
  }

  oneOf<Word extends string>(name: string, words: readonly Word[]): Word {
    return (
      words.find((word) => word === this.raw[name]) ??
      badRequest(`${name} must be one of ${words.join(', ')}`)
    )
  }

  number(name: string, fallback?: number): number {
    // The check with has matters because Number('') is 0. So "12" gives 12, while "" and "abc"
    // give the fallback.
    const value = this.has(name) ? Number(this.raw[name]) : NaN
    return Number.isFinite(value) ? value : (fallback ?? badRequest(`${name} must be a number`))
  }

  flag(name: string): boolean {
    const value = this.raw[name]
    // Query values are texts, and '0' and 'false' would otherwise be truthy.
    return Boolean(value) && value !== '0' && value !== 'false'
  }

  /** A list, or the values of a map; empty when the field is missing. */
  list(name: string): unknown[] {
    const value = this.raw[name]
    if (typeof value === 'object' && value !== null) return Object.values(value)
    return this.has(name) ? badRequest(`${name} must be a list`) : []
  }

  numbers(name: string): number[] {
    return this.list(name).map(Number)
  }

  /**
   * Returns a copy in which the given fields win, and leaves this one unchanged.
   */
  with(fields: Record<string, unknown>): Fields {
    return new Fields({ ...this.raw, ...fields })
  }

  record(name: string): Fields {
    return new Fields(this.raw[name])
  }

  records(name: string): Fields[] {
    return this.list(name).map((entry) => new Fields(entry))
  }
}
