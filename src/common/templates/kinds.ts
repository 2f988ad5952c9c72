/*
 * Holds one table row for each kind of item that has templates, and answers questions about
 * products, rights, default templates and addresses from it. The questions about products and
 * rights take a kind or a family key, so "tm" can match several rows, and one matching row is
 * enough for a yes. Zub records are read at the moment of the call, so an answer follows the
 * current products and rights.
 */
import type { TemplateCategoryKind } from '@/core/reference/templateCategories'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { path } from '@/lib/path'
import { toNumber } from '@/lib/wire'

/** The kinds of item that have templates and drafts. */
export type TemplateKind = TemplateCategoryKind

/**
 * `family` is used with two endings: "tm" gives the product "tmTemplates" and the rights area
 * "tmTemplate".
 */
interface KindFacts {
  /** The product of the item kind itself. */
  itemProduct: string
  /** Stem of the templates product and of the rights area. */
  family: string
  /**
   * The intersection admits only names that are fields of the zub record and have this form, so a
   * misspelt one does not compile.
   */
  defaultField: keyof ZubRecord & `default${string}Template`
  detailAddress: (itemID: number) => string
}

const taskDetail = (ID: number) => path`tasks2/detail?taskID=${ID}&dayID=0&loadActions=false`

/**
 * The record type demands a row for each kind. The three task kinds share a family but keep their
 * own item product and default field.
 */
const KINDS: Record<TemplateKind, KindFacts> = {
  handover: {
    itemProduct: 'handovers',
    family: 'handover',
    defaultField: 'defaultHandoverTemplate',
    detailAddress: (ID) => path`handover.json/${ID}`,
  },
  news: {
    itemProduct: 'news',
    family: 'news',
    defaultField: 'defaultNewsTemplate',
    detailAddress: (ID) => path`news.json/${ID}`,
  },
  idea: {
    itemProduct: 'ideas',
    family: 'idea',
    defaultField: 'defaultIdeaTemplate',
    detailAddress: (ID) => path`ideas.json/${ID}`,
  },
  article: {
    itemProduct: 'handbook',
    family: 'article',
    defaultField: 'defaultArticleTemplate',
    detailAddress: (ID) => path`article.json/${ID}`,
  },
  task: {
    itemProduct: 'tasks2',
    family: 'tm',
    defaultField: 'defaultTaskTemplate',
    detailAddress: taskDetail,
  },
  walk: {
    itemProduct: 'walkthroughs',
    family: 'tm',
    defaultField: 'defaultWalkTemplate',
    detailAddress: taskDetail,
  },
  inspection: {
    itemProduct: 'inspections',
    family: 'tm',
    defaultField: 'defaultInspectionTemplate',
    detailAddress: taskDetail,
  },
  calendar: {
    itemProduct: 'calendar2',
    family: 'calendar',
    defaultField: 'defaultCalendarTemplate',
    detailAddress: (ID) => path`calendar2/detail?taskID=${ID}&dayID=0`,
  },
}

/** The key "tm" stands for the whole task family. Any other key that is no kind has no templates. */
function factsOf(key: string): KindFacts[] {
  // One test per row, so "news", which is both kind and family, still gives one row; an unknown
  // key gives [].
  return Object.entries(KINDS).flatMap(([kind, facts]) => (kind === key || facts.family === key ? facts : []))
}

export const isTaskFamily = (kind: TemplateKind): boolean => KINDS[kind].family === 'tm'
export const detailAddress = (kind: TemplateKind, itemID: number): string => KINDS[kind].detailAddress(itemID)

/** 0 when the zub has none. */
export function defaultTemplateID(kind: TemplateKind, zubID: number): number {
  // An unknown zub and an unset field both reach `toNumber` as undefined.
  return toNumber(zubs.get()[zubID]?.[KINDS[kind].defaultField])
}

function correspondingProductIsActive(kind: string, zubID: number): boolean {
  // For "tm" one of the three item products is enough. An unknown zub gives undefined, which
  // counts as no.
  return factsOf(kind).some(({ itemProduct }) => zubs.get()[zubID]?.products.includes(itemProduct))
}

/**
 * 0 counts as no zub, just like null.
 */
const zubIDsFor = (zubID?: number | null) => (zubID ? [zubID] : user.getSortedZubs().map(({ ID }) => ID))

/** In that zub; without one, in any of the member's. */
export function templatesEnabled(kind: string, zubID?: number | null): boolean {
  // Both products must be in the same zub: "tasks2" in one and "tmTemplates" in another do not add
  // up.
  return zubIDsFor(zubID).some(
    (ID) =>
      correspondingProductIsActive(kind, ID) &&
      factsOf(kind).some(({ family }) => zubs.get()[ID]?.products.includes(`${family}Templates`)),
  )
}

export function hasTemplateRight(
  kind: string,
  action: 'write' | 'editCategoryTree',
  zubID?: number | null,
): boolean {
  // A right counts only in a zub where the templates are enabled, too.
  return zubIDsFor(zubID).some(
    (ID) =>
      templatesEnabled(kind, ID) &&
      factsOf(kind).some(({ family }) => rights.hasAccess(ID, `${family}Template`, action)),
  )
}
