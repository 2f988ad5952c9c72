import { handbookCategories } from '@/core/reference/handbookCategories'
import { roomLocations } from '@/core/reference/roomLocations'
import { templateCategories, type TemplateCategoryKind } from '@/core/reference/templateCategories'
import type { TreeNode } from '@/core/reference/tree'
import { guestRequestTypes, repairType, taskCategories } from '@/core/reference/typeTrees'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import type { ResultLook } from '../frame/picker'

/** What a picker needs of a service that holds one tree per zub. */
export interface TreeService<Node extends TreeNode = TreeNode> {
  get(zubID: number): Node | undefined
  getPath(ID: number): Node[] | null
  readonly isResolved?: boolean
  readonly hasFailed?: boolean
  load?(): Promise<unknown>
}

export interface TreeKind {
  service: TreeService
  headline?: () => string
}

const kinds = {
  categories: { service: taskCategories, headline: () => t('Select list', 'tasks') },
  locations: { service: roomLocations, headline: () => t('Select location', 'tasks') },
  repairtypes: { service: repairType, headline: () => t('Select type', 'tasks') },
  guestRequestTypes: { service: guestRequestTypes, headline: () => t('Select type', 'guestRequests') },
  handbookCategories: { service: handbookCategories, headline: () => t('Select category', 'handbook') },
} satisfies Record<string, TreeKind>

/** The template categories of a kind of item, in the zubs with its product. */
interface TemplateTrees {
  templateCategories: TemplateCategoryKind
  product: string
}

/** One of the shared trees by name, template categories, or any tree service. */
export type TreeSource = keyof typeof kinds | TemplateTrees | TreeService

/** With those that the member may not use: their items can be looked for all the same. */
function templateTrees(kind: TemplateCategoryKind): TreeService {
  return {
    get: (zubID) => templateCategories.get(zubID, kind),
    getPath: (ID) => templateCategories.getPath(ID, kind),
    load: () => templateCategories.load(),
    get isResolved() {
      return templateCategories.isResolved
    },
    get hasFailed() {
      return templateCategories.hasFailed
    },
  }
}

/** Only the trees of the member's zubs that have one of the products. */
export function treesWith(products: readonly string[], service: TreeService): TreeService {
  const isMeant = (zubID: number) =>
    user.getSortedZubs().some((zub) => zub.ID === zubID && zub.products.some((one) => products.includes(one)))
  return {
    get: (zubID) => (isMeant(zubID) ? service.get(zubID) : undefined),
    getPath: (ID) => service.getPath(ID),
    load: async () => service.load?.(),
    get isResolved() {
      return service.isResolved
    },
    get hasFailed() {
      return service.hasFailed
    },
  }
}

export function treeKindOf(source: TreeSource): TreeKind {
  if (typeof source === 'string') return kinds[source]
  if ('get' in source) {
    const shared = Object.values<TreeKind>(kinds).find(({ service }) => service === source)
    return { service: source, headline: shared?.headline }
  }
  return {
    service: treesWith([source.product], templateTrees(source.templateCategories)),
    headline: () => t('Select category', 'guestRequests'),
  }
}

/** That zub's tree, or those of all zubs. */
export function rootsOf<Node extends TreeNode>(service: TreeService<Node>, zubID?: number | null): Node[] {
  const zubIDs = zubID ? [zubID] : zubs.getArray().map(({ ID }) => ID)
  return zubIDs.map((ID) => service.get(ID)).filter((root) => root !== undefined)
}

export function nodeLook(service: TreeService, ID: number, withZub = false): ResultLook {
  const path = service.getPath(ID) ?? []
  const names = path.slice(1).map(({ name }) => name)
  const zubName = withZub && path[0] ? zubs.getName(path[0].zubID) : ''
  if (zubName && path.length === 1) return { name: zubName, fullName: zubName, detail: '' }
  return {
    name: path.at(-1)?.name ?? '',
    fullName: names.join(' > '),
    detail: [names.slice(0, -1).join(' > '), zubName].filter(Boolean).join(' · '),
  }
}
