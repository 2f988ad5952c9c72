/*
 * Makes pickers that search the nodes of trees. Each root gets a text index of its own, built when
 * first needed, and a search merges the hits of all roots. The roots are asked of the service at
 * each use, so a tree that arrives later is found by a picker made before.
 */
import type { TreeNode } from '@/core/reference/tree'
import { t } from '@/i18n/lang'
import type { ResultLook, SearchResult } from '../frame/picker'
import { SearchApi } from '../frame/SearchApi'
import { nameSuffixes, TextIndex, type Searchable, type SearchDocument } from '../frame/TextIndex'
import { nodeLook, rootsOf, type TreeService } from './treeKinds'

/**
 * The body holds the whole path below the root, so "bath" finds Tap under Bathroom too. The
 * suffixes come from the node's own name only. The root gets no document.
 */
function treeToIndex(parent: TreeNode, above: string[] = []): SearchDocument[] {
  return parent.children.flatMap((node) => {
    const path = [...above, node.name]
    const body = [...path, nameSuffixes(node.name)].join(' ')
    return [{ id: String(node.ID), title: node.name, body }, ...treeToIndex(node, path)]
  })
}

/** A changed tree arrives as a new root, and so gets a new index. */
const indexes = new WeakMap<TreeNode, TextIndex>()

function indexOf(root: TreeNode): TextIndex {
  // The map holds its roots weakly, so a replaced tree does not keep its index alive.
  const index = indexes.get(root) ?? new TextIndex(treeToIndex(root))
  indexes.set(root, index)
  return index
}

/** A picker of one node, unless `max` allows more. */
class TreeSearch<Node extends TreeNode = TreeNode> extends SearchApi<Node> {
  readonly index: Searchable = {
    getAll: () => this.roots.flatMap((root) => indexOf(root).getAll()),
    // Each index ranks only its own hits, so they are sorted again across the trees. Equal scores
    // keep the order of the roots.
    search: (text) =>
      this.roots
        .flatMap((root) => indexOf(root).search(text))
        .sort((a, b) => (b.score ?? 0) - (a.score ?? 0)),
  }

  constructor(
    readonly service: TreeService<Node>,
    readonly zubID?: number | null,
  ) {
    super()
    this.max(1)
  }

  get headline(): string {
    return t('Select category', 'mobileApp')
  }

  get roots(): Node[] {
    return rootsOf(this.service, this.zubID)
  }

  get isLoadingIndex(): boolean {
    // Compared with false, because a service without `isResolved` has nothing to wait for.
    return this.service.isResolved === false && !this.hasFailed
  }

  get hasFailed(): boolean {
    return this.service.hasFailed ?? false
  }

  override async onFocusInput(): Promise<void> {
    // A failure is swallowed here and shows through `hasFailed` instead.
    await this.service.load?.().catch(() => undefined)
  }

  modelToResult({ ID }: { ID: number }): SearchResult {
    return { ref: String(ID) }
  }

  resultToModel({ ref }: SearchResult): Node | null {
    return this.service.getPath(Number(ref))?.at(-1) ?? null
  }

  lookOf({ ref }: SearchResult): ResultLook {
    // The zub is named only where several trees are offered.
    const look = nodeLook(this.service, Number(ref), this.roots.length > 1)
    return look.name ? look : { name: t('Removed', 'tasks') }
  }
}

export const treeSearch = {
  /** Over that zub's tree, or over those of all zubs. */
  get: <Node extends TreeNode>(service: TreeService<Node>, zubID?: number | null) =>
    new TreeSearch(service, zubID),
}
