import MiniSearch from 'minisearch'
import { shallowRef } from 'vue'
import { searchIndexDefaultConfig, type IndexRecord } from '@/lib/collections/searchIndex'
import type { SearchResult } from './picker'

export interface SearchDocument extends IndexRecord {
  id: string
}

export interface Searchable {
  /** Best first. */
  search(text: string): SearchResult[]
  getAll(): SearchResult[]
}

const BATCH_SIZE = 200
const BATCH_PAUSE_MS = 10

/** The word endings of three letters or more. Since a query matches beginnings, "cept" then finds "Reception". */
export function nameSuffixes(title: string): string {
  return title
    .split(' ')
    .flatMap((word) => Array.from({ length: word.length - 3 }, (_, start) => word.slice(start + 1)))
    .join(' ')
}

/** Finds the documents in which every typed word begins a word. Its answers are reactive while it grows. */
export class TextIndex implements Searchable {
  private readonly engine = new MiniSearch(searchIndexDefaultConfig())
  private readonly all = shallowRef<SearchResult[]>([])
  /** The same, for `add`: whoever builds an index does not depend on it. */
  private held: SearchResult[] = []

  constructor(documents: readonly SearchDocument[] = []) {
    this.add(documents)
  }

  add(documents: readonly SearchDocument[]): void {
    const added: SearchResult[] = []
    for (const document of documents) {
      if (this.engine.has(document.id)) continue
      this.engine.add(document)
      added.push({ ref: document.id })
    }
    if (added.length) this.all.value = this.held = [...this.held, ...added]
  }

  /** Leaves the screen time to respond in between. */
  async addInBatches(documents: readonly SearchDocument[]): Promise<void> {
    for (let start = 0; start < documents.length; start += BATCH_SIZE) {
      await new Promise((resume) => setTimeout(resume, BATCH_PAUSE_MS))
      this.add(documents.slice(start, start + BATCH_SIZE))
    }
  }

  search(text: string): SearchResult[] {
    if (!this.all.value.length) return []
    return this.engine
      .search(text, { prefix: true, combineWith: 'AND' })
      .map(({ id, score }) => ({ ref: String(id), score }))
  }

  getAll(): SearchResult[] {
    return this.all.value
  }
}
