import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { readForest, type WireForest } from '@/core/reference/tree'
import { path } from '@/lib/path'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { toFlag, readEach, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import { detailAddress, type TemplateKind } from './kinds'
import { toTemplate, type TemplateOptions, type TemplateRecord, type WireTemplate } from './templateRecord'

const LONGEST_LOOK_MS = 3000

export type TemplateOrder = 'titleAsc' | 'titleDesc' | 'createTimeAsc' | 'createTimeDesc'

export interface TemplateFilters {
  templateCategoryID: number | null
  search: string
  count: number
  first: number
  orderBy: TemplateOrder
  deliverRights?: boolean
  editMode?: boolean
  targetZubID?: number
}

interface TemplatesAnswer {
  templates?: WireList<WireTemplate>
  next?: WireNumber
  showMore?: WireFlag
  externalTrees?: WireForest
}

/** A template or draft as it is sent to be saved. */
export interface TemplateBody {
  /** The record to overwrite. */
  templateID?: number
  title: string
  description: string
  categoryID: number
  itemType: TemplateKind
  itemID: number
  zubID: number
  userRights: null
  groupRights: null
  base: null
  isDraft: boolean
  options: TemplateOptions
}

export async function fetchTemplates(
  kind: TemplateKind,
  zubID: number | undefined,
  filters: TemplateFilters,
) {
  const answer = await ajax<TemplatesAnswer>(path`templates/${kind}.json`).post({
    zubID: zubID === 0 ? null : (zubID ?? null),
    ...filters,
  })
  ensureHolds(answer, 'templates')
  return {
    templates: readEach(answer.templates, toTemplate),
    next: toNumber(answer.next),
    showMore: toFlag(answer.showMore),
    externalTrees: readForest(answer.externalTrees, () => ({})),
  }
}

export async function fetchRecentTemplates(kind: TemplateKind, zubID: number): Promise<TemplateRecord[]> {
  const address = path`templates/recentlyUsed.json?type=${kind}&zubID=${zubID}`
  const answer = await ajax<{ recentlyUsed?: WireList<WireTemplate> }>(address).get()
  return readEach(answer.recentlyUsed, toTemplate)
}

export async function getTemplateByID(templateID: WireNumber): Promise<TemplateRecord> {
  const answer = await ajax<{ template: WireTemplate }>(
    path`templates/get.json?templateID=${templateID}`,
  ).get()
  return toTemplate(ensureSuccess(answer).template)
}

export async function editTemplate(kind: TemplateKind, record: TemplateBody): Promise<TemplateRecord> {
  const answer = await ajax<{ template: WireTemplate }>(path`templates/editTemplate_${kind}`).post(record)
  return toTemplate(ensureSuccess(answer).template)
}

export async function deleteTemplate(kind: TemplateKind, { ID }: TemplateRecord): Promise<void> {
  ensureSuccess(await ajax(path`templates/deleteTemplate_${kind}`).post({ templateID: ID }))
}

export async function deleteDraft({ ID }: Pick<DraftKey, 'ID'>): Promise<void> {
  ensureSuccess(await ajax('templates/deleteDraft').post({ templateID: ID }))
  rootBus.emit('draftChange')
}

/** The drafts of all kinds and zubs, group after group; nothing when the answer holds no list. */
export async function fetchDrafts(): Promise<TemplateRecord[] | undefined> {
  type Groups = NonNullable<WireList<WireList<WireTemplate>>>
  const { drafts } = ensureHolds(await ajax<{ drafts?: Groups }>('templates/drafts.json').get(), 'drafts')
  return drafts && toList(drafts).flatMap((group) => readEach(group, toTemplate))
}

/** What a phone last knew of its draft. Its `ID` and `createTime` are 0 as long as no answer has told them. */
export type DraftKey = Pick<TemplateRecord, 'ID' | 'itemID' | 'createTime'>

export const isDraft =
  (mine: DraftKey) =>
  ({ ID, itemID }: DraftKey): boolean =>
    mine.ID ? ID === mine.ID : itemID === mine.itemID

/** Whether somebody has gone on with the draft elsewhere. What this phone has saved last may have no time. */
export const isNewer = (present: DraftKey, mine: DraftKey): boolean =>
  mine.createTime > 0 && present.createTime > mine.createTime

/**
 * What has become of a draft, and whether somebody has gone on with it elsewhere. Nothing if no answer comes in time. One without
 * an ID is found by the answer alone, however late that comes.
 */
export async function lookForDraft(mine: DraftKey) {
  const reading = fetchDrafts()
  const drafts = await (mine.ID ? within(LONGEST_LOOK_MS, reading).catch(() => undefined) : reading)
  const present = drafts?.find(isDraft(mine))
  return drafts && { present, isOthers: present !== undefined && isNewer(present, mine) }
}

/** The detail answer of the hidden item that holds a record's content. */
export async function fetchHiddenItem<Detail>(kind: TemplateKind, record: TemplateRecord): Promise<Detail> {
  const isPost = kind === 'idea' || kind === 'news'
  const extras = [
    ...(isPost && !record.isDraft ? ['serializeShowMoreInfo=loadDetailData'] : []),
    ...(record.transfer ? [path`connectID=${record.transfer.ID}`] : []),
  ]
  const address = extras.reduce(
    (start, extra) => `${start}${start.includes('?') ? '&' : '?'}${extra}`,
    detailAddress(kind, record.itemID),
  )
  return ensureNotRefused(await ajax<Detail>(address).get())
}
