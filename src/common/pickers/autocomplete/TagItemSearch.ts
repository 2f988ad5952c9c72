/*
 * Adapts the candidates of `useCandidates` to the picker frame, where a choice is only a `ref`
 * string. Items become refs in `resultOf`; on the way back `resultToModel` looks the ref up among
 * the current candidates, or rebuilds a free tag from the ref itself. `modelToResult` also notes
 * the item in `known`, which `lookOf` asks first. The options decide what the sheet shows:
 * recipients have a sheet of their own, and a tree is browsed by its roots only when no recipients
 * are offered.
 */
import { Pencil } from 'lucide'
import type { TreeNode } from '@/core/reference/tree'
import { t } from '@/i18n/lang'
import type { ResultLook, SearchResult, SheetConfig } from '../frame/picker'
import { SearchApi } from '../frame/SearchApi'
import type { Searchable } from '../frame/TextIndex'
import { openRecipientSheet } from '../recipients/openRecipientSheet'
import { groupLook, memberLook } from '../recipients/recipientLook'
import { isGroupRecord, recipientResult } from '../recipients/recipientRef'
import { nodeLook } from '../trees/treeKinds'
import { suggest } from './suggest'
import { getRecipientName, type TagItem } from './tagItem'
import type { AutocompleteOptions, Candidates } from './useCandidates'

/**
 * Marks the ref of a typed text. The text "12" gives "tag:12" while tree node 12 gives "12", so
 * the two stay apart.
 */
const FREE = 'tag:'

/** The suggestion lists in the shape that the picker frame takes. */
export class TagItemSearch extends SearchApi<TagItem> {
  /** Every item that a result was made of, so that one which no list offers any more still has its name. */
  readonly known = new Map<string, TagItem>()

  /**
   * Both read the candidates at the time of the call, so results follow lists that load or change
   * later.
   */
  readonly index: Searchable = {
    getAll: () => this.source.candidates.value.map((item) => this.modelToResult(item)),
    search: (text) => suggest(this.source.candidates.value, text).map((item) => this.modelToResult(item)),
  }

  constructor(
    readonly source: Candidates,
    readonly options: AutocompleteOptions & { freetext?: boolean },
  ) {
    super()
  }

  get hasRecipients(): boolean {
    return [this.options.users, this.options.groups].some(Boolean)
  }

  get headline(): string {
    if (this.hasRecipients) return t('Find recipients', 'tasks')
    if (!this.options.tree) return t('Select tags', 'mobileApp')
    return this.source.tree.value?.headline?.() ?? t('Select', 'home')
  }

  get roots(): TreeNode[] | undefined {
    return this.options.tree && !this.hasRecipients ? this.source.roots.value : undefined
  }

  get isLoadingIndex(): boolean {
    return this.source.load.isLoading.value
  }

  get hasFailed(): boolean {
    return this.source.load.failure.value !== undefined
  }

  /**
   * Loads again only after a failure; otherwise there is nothing to wait for.
   */
  override async onFocusInput(): Promise<void> {
    if (this.hasFailed) await this.source.load.reload()
  }

  freeTagOf(text: string): SearchResult | undefined {
    return this.options.freetext || !this.options.autocomplete ? { ref: FREE + text } : undefined
  }

  modelToResult(item: TagItem): SearchResult {
    const result = resultOf(item)
    this.known.set(result.ref, item)
    return result
  }

  /**
   * Null for a ref that is neither a free tag nor among the candidates now, even if `known` still
   * has its item.
   */
  resultToModel({ ref }: SearchResult): TagItem | null {
    if (!ref.startsWith(FREE)) {
      return this.source.candidates.value.find((item) => resultOf(item).ref === ref) ?? null
    }
    const text = ref.slice(FREE.length)
    return {
      ID: null,
      type: 'tag',
      shortName: text,
      ...(this.options.autocomplete ? { name: text } : { text }),
    }
  }

  lookOf(result: SearchResult): ResultLook {
    const item = this.known.get(result.ref) ?? this.resultToModel(result)
    if (!item) return { name: '' }
    if (!('type' in item)) return isGroupRecord(item) ? groupLook(item) : memberLook(item.ID)
    if (item.type === 'tag')
      return { name: getRecipientName(item), detail: t('Use as typed', 'mobileApp'), icon: Pencil }
    const service = this.source.tree.value?.service
    const look = service && nodeLook(service, item.ID, this.source.roots.value.length > 1)
    // A node for which the tree gives no name falls back on the item itself: the node's own name,
    // with its path as the full name.
    return look?.name ? look : { name: item.shortName, fullName: item.name }
  }

  override showAllModal(config: SheetConfig = {}): Promise<SearchResult[] | undefined> {
    return this.hasRecipients ? openRecipientSheet(this, config) : super.showAllModal(config)
  }
}

function resultOf(item: TagItem): SearchResult {
  if (!('type' in item)) return recipientResult(item)
  return { ref: item.type === 'tag' ? FREE + getRecipientName(item) : String(item.ID) }
}
