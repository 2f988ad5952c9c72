import { shallowReactive, shallowRef, type Ref } from 'vue'
import { openPickerSheet } from '../sheet/openPickerSheet'
import {
  hasRef,
  refsOf,
  withAdded,
  withoutRef,
  type Picker,
  type ResultFilter,
  type ResultLook,
  type SearchResult,
  type SheetConfig,
} from './picker'
import type { Searchable } from './TextIndex'

/** What is picked, and the words that stand beside it or in its place. */
export interface Selection {
  list: readonly SearchResult[]
  text: string
}

interface SearchState {
  /** The search's own, or that of the field that it searches for. */
  selection: Ref<Selection>
  results: readonly SearchResult[]
  maxSelected: number
  freeze: boolean
}

/**
 * One picker's search and selection. What it answers is reactive; keep the object itself in a constant or a `shallowRef`.
 * A subclass says what is searched and how a record and a result turn into each other.
 */
export abstract class SearchApi<Model> implements Picker {
  readonly state = shallowReactive<SearchState>({
    selection: shallowRef({ list: [], text: '' }),
    results: [],
    maxSelected: -1,
    freeze: false,
  })
  currentSearchQuery = ''
  allowSelectAll = false
  customFilter?: ResultFilter
  onSearch?: (text: string) => void
  onResultSelected?: (result: SearchResult, change: 'added' | 'removed') => void
  mayAdd: Picker['mayAdd'] = () => true
  /** The last word on whether a result joins the selection. */
  accepts: (result: SearchResult) => boolean = () => true

  abstract readonly headline: string
  abstract readonly isLoadingIndex: boolean
  abstract readonly hasFailed: boolean
  abstract readonly index: Searchable | undefined
  abstract modelToResult(model: Model): SearchResult
  abstract resultToModel(result: SearchResult): Model | null
  abstract lookOf(result: SearchResult): ResultLook

  get list(): readonly SearchResult[] {
    return this.state.selection.value.list
  }

  get results(): readonly SearchResult[] {
    return this.state.results
  }

  get maxSelected(): number {
    return this.state.maxSelected
  }

  get freeTextQuery(): string {
    return this.state.selection.value.text
  }

  /** While set, nothing can be removed. */
  get freeze(): boolean {
    return this.state.freeze
  }
  set freeze(value: boolean) {
    this.state.freeze = value
  }

  onFocusInput(): Promise<void> {
    return Promise.resolve()
  }

  max(count: number): this {
    this.state.maxSelected = count
    return this
  }

  setCustomFilter(filter: ResultFilter): void {
    this.customFilter = filter
  }

  query(text: string, applyCustomFilter = false): SearchResult[] {
    const results = this.index?.search(text) ?? []
    return applyCustomFilter && this.customFilter ? this.customFilter(results) : results
  }

  getAll(applyCustomFilter = false): SearchResult[] {
    const results = this.index?.getAll() ?? []
    return applyCustomFilter && this.customFilter ? this.customFilter(results) : results
  }

  search(text: string): readonly SearchResult[] {
    this.currentSearchQuery = text
    this.state.results = this.query(text, true)
    this.onSearch?.(text)
    return this.results
  }

  /** Waits for the index, then searches for what was asked last. */
  async asyncSearch(text: string): Promise<readonly SearchResult[]> {
    this.currentSearchQuery = text
    await this.onFocusInput()
    return this.search(this.currentSearchQuery)
  }

  clearResults(): void {
    this.state.results = []
  }

  selectable(shown: readonly SearchResult[]): Promise<readonly SearchResult[]> {
    return Promise.resolve(shown)
  }

  selectResult(result: SearchResult | undefined): void {
    if (result) this.selectList([...this.list, result])
  }

  removeSelected(result: SearchResult): void {
    if (!this.freeze) this.selectList(withoutRef(this.list, result))
  }

  clearList(): void {
    this.choose([])
  }

  protected choose(list: readonly SearchResult[], text = this.freeTextQuery): void {
    this.state.selection.value = { list, text }
  }

  /** Makes these the selection, beside that text. Those that were selected already keep their order. */
  selectList(results: readonly SearchResult[], text?: string): void {
    const before = this.list
    const [had, wanted] = [refsOf(before), refsOf(results)]
    const kept = before.filter(({ ref }) => wanted.has(ref))
    const added = results.filter((result) => !had.has(result.ref) && this.accepts(result))
    const list = this.maxSelected === 0 ? [] : withAdded(kept, added, this.maxSelected)
    this.choose(list, text)

    if (!this.onResultSelected) return
    for (const result of before) if (!hasRef(list, result)) this.onResultSelected(result, 'removed')
    for (const result of added) if (hasRef(list, result)) this.onResultSelected(result, 'added')
  }

  /** Opens the sheet. Gives the choice made there, or nothing when the app took the sheet away. */
  showAllModal(config: SheetConfig = {}): Promise<SearchResult[] | undefined> {
    return openPickerSheet(this, config)
  }
}
