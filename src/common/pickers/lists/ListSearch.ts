/*
 * Turns a list already held in memory into a picker search: the index is built in the constructor,
 * so there is no loading or failed state to pass through. A kind supplies what differs between
 * lists, and results are turned back into models through one map keyed by ref.
 */
import type { ResultLook, SearchResult } from '../frame/picker'
import { SearchApi } from '../frame/SearchApi'
import { nameSuffixes, TextIndex } from '../frame/TextIndex'

/** All that tells one picker over a short list from another. */
export interface ListKind<Model> {
  headline: () => string
  refOf: (model: Model) => string | number
  lookOf: (model: Model) => ResultLook
  /** The record for a reference that the list lacks, where the member may add their own. */
  fromRef?: (ref: string) => Model
}

export class ListSearch<Model> extends SearchApi<Model> {
  readonly isLoadingIndex = false
  readonly hasFailed = false
  readonly index: TextIndex
  readonly models: ReadonlyMap<string, Model>

  constructor(
    readonly kind: ListKind<Model>,
    models: readonly Model[],
  ) {
    super()
    // Keys are strings because a result carries its ref as text: ID 7 is found under "7". Of two
    // models with the same ref the later one stays, and the index, built from this map, lists it
    // once.
    this.models = new Map(models.map((model) => [String(kind.refOf(model)), model]))
    this.index = new TextIndex(
      [...this.models].map(([id, model]) => {
        const title = kind.lookOf(model).name
        return { id, title, body: nameSuffixes(title) }
      }),
    )
  }

  get headline(): string {
    return this.kind.headline()
  }

  modelToResult(model: Model): SearchResult {
    return { ref: String(this.kind.refOf(model)) }
  }

  resultToModel({ ref }: SearchResult): Model | null {
    // A ref that the list lacks goes to `fromRef` if the kind has one. Otherwise this gives null,
    // and `lookOf` answers with an empty name.
    return this.models.get(ref) ?? this.kind.fromRef?.(ref) ?? null
  }

  lookOf(result: SearchResult): ResultLook {
    const model = this.resultToModel(result)
    return model === null ? { name: '' } : this.kind.lookOf(model)
  }
}
