/*
 * Serves the templates and drafts of tasks, walks, inspections and calendar entries. A record
 * holds the title, category and options, while its content lies in a hidden item that is reached
 * through the host of its kind. Requests pass through visibleTo, which limits what a member can
 * see, and changes also pass through mayEdit. Records leave through toWire, which adds the
 * viewer's rights and, for a draft, its hidden item.
 */
import type { WireDraftItem, WireTemplate } from '@/common/templates/templateRecord'
import type { Api } from '../api'
import { now } from '../clock'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { referenceOf } from '../reference/seed'
import { isWithin } from '../reference/tree'
import { badRequest, refuse } from '../refusals'
import type { Demo } from '../state'
import { templateHostsOf, type TemplateHost } from './hosts'
import { seedTemplates } from './seed'
import { addTemplate, templatesOf, type DemoTemplate } from './store'
import { hostTaskTemplates } from './taskHost'

const ORDERS: Partial<Record<string, (a: DemoTemplate, b: DemoTemplate) => number>> = {
  titleAsc: (a, b) => a.title.localeCompare(b.title),
  titleDesc: (a, b) => b.title.localeCompare(a.title),
  createTimeAsc: (a, b) => a.createTime - b.createTime,
  createTimeDesc: (a, b) => b.createTime - a.createTime,
}

const hostOf = (demo: Demo, { itemType }: Pick<DemoTemplate, 'itemType'>): TemplateHost =>
  templateHostsOf(demo).get(itemType) ?? badRequest('this kind has no templates')

/**
 * A draft belongs to its owner alone. A template needs the write right in the area that its host
 * names, so calendar templates are governed by a different right from task templates.
 */
function mayEdit(demo: Demo, record: DemoTemplate, userID: number): boolean {
  return record.isDraft
    ? record.ownerID === userID
    : hasRight(memberOf(demo, userID), record.zubID, hostOf(demo, record).area, 'write')
}

/**
 * Gives undefined once the hidden item is gone. originalLastChange belongs to the item that the
 * draft edits, not to the draft itself.
 */
function draftItemOf(demo: Demo, record: DemoTemplate): WireDraftItem | undefined {
  const host = hostOf(demo, record)
  const item = host.find(record.itemID)
  return item && { ...item, originalLastChange: host.lastChange(record.options.originalPostID) }
}

function toWire(demo: Demo, record: DemoTemplate, userID: number): WireTemplate {
  return {
    ...record,
    currentUserRights: { edit: mayEdit(demo, record, userID) },
    draft: record.isDraft ? draftItemOf(demo, record) : undefined,
  }
}

/**
 * Seeding and registering the hosts must come before the loop over hosts below: a kind that is
 * added later gets no list, edit or delete route.
 */
export function templateRoutes(api: Api): void {
  const { demo } = api
  const { records } = templatesOf(demo)
  seedTemplates(demo)
  hostTaskTemplates(demo)
  const hosts = templateHostsOf(demo)

  const visibleTo = (userID: number) =>
    [...records.values()].filter((record) =>
      record.isDraft ? record.ownerID === userID : zubIDsOf(memberOf(demo, userID)).includes(record.zubID),
    )
  // A record that the member may not see is reported just like one that does not exist.
  const requested = (ID: number, userID: number) =>
    visibleTo(userID).find((record) => record.ID === ID) ?? refuse('template not found')

  function editable(ID: number, userID: number): DemoTemplate {
    const record = requested(ID, userID)
    return mayEdit(demo, record, userID) ? record : refuse('no access')
  }

  // The record and its hidden item go together; otherwise the item would stay behind with nothing
  // pointing to it.
  function remove(record: DemoTemplate) {
    records.delete(record.ID)
    hostOf(demo, record).remove(record.itemID)
    return { success: true }
  }

  api.get('templates/get.json', ({ query, userID }) => ({
    success: true,
    template: toWire(demo, requested(query.number('templateID'), userID), userID),
  }))

  api.get('templates/recentlyUsed.json', ({ query, userID }) => {
    // The host must hand over an array of its own, because reverse() below works in place.
    const usedIDs = hosts.get(query.text('type'))?.usedBy(userID) ?? []
    // Newest first, and the Set keeps the first occurrence, so each template stands at its latest
    // use: 3, 5, 3, 7 becomes 7, 3, 5. Items made without a template look up ID 0, which no record
    // has, and deleted templates drop out the same way.
    const recent = [...new Set(usedIDs.reverse())]
      .flatMap((ID) => records.get(ID ?? 0) ?? [])
      .filter(({ itemType, zubID }) => itemType === query.text('type') && zubID === query.number('zubID'))
    return { success: true, recentlyUsed: recent.map((record) => toWire(demo, record, userID)) }
  })

  api.get('templates/drafts.json', ({ userID }) => {
    const drafts = visibleTo(userID)
      .filter(({ isDraft }) => isDraft)
      .sort((a, b) => b.createTime - a.createTime)
      .map((record) => toWire(demo, record, userID))
    // Each registered kind gets a key, with an empty list if it has no drafts.
    const groups = [...hosts.keys()].map(
      (kind) => [kind, drafts.filter(({ itemType }) => itemType === kind)] as const,
    )
    return { success: true, drafts: Object.fromEntries(groups) }
  })

  api.post('templates/deleteDraft', ({ body, userID }) => remove(editable(body.number('templateID'), userID)))

  for (const [kind, host] of hosts) {
    api.post(`templates/${kind}.json`, ({ body, userID }) => {
      // Zero switches the respective filter off.
      const [zubID, categoryID] = [body.number('zubID', 0), body.number('templateCategoryID', 0)]
      const categories = referenceOf(demo).templateCategories.get(kind) ?? badRequest('unknown kind')
      const word = body.text('search', '').toLowerCase()
      const found = visibleTo(userID)
        .filter((record) => !record.isDraft && record.itemType === kind && (!zubID || record.zubID === zubID))
        .filter((record) => !categoryID || isWithin(categories, record.categoryID, categoryID))
        .filter(({ title, description }) => `${title} ${description}`.toLowerCase().includes(word))
        .sort(ORDERS[body.text('orderBy')] ?? badRequest('unknown order'))
      // The end of the page, and the `first` of the next one. With 25 found, first 20 and count
      // 10, next is 25 and showMore is false.
      const next = Math.min(body.number('first') + body.number('count'), found.length)
      const templates = found.slice(body.number('first'), next).map((record) => toWire(demo, record, userID))
      return { success: true, templates, next, showMore: next < found.length }
    })

    api.post(`templates/editTemplate_${kind}`, ({ body, userID }) => {
      const fields = {
        itemType: kind,
        itemID: body.number('itemID'),
        zubID: body.number('zubID'),
        ownerID: userID,
        title: body.text('title'),
        description: body.text('description'),
        categoryID: body.number('categoryID'),
        isDraft: body.flag('isDraft'),
        createTime: now(),
        options: body.record('options').raw,
      }
      // The content has to be stored as a hidden item before the record that points to it.
      if (!host.find(fields.itemID)) badRequest('itemID must name a hidden item')
      // An edit overwrites the stored record in place and keeps its ID, but the editor becomes its
      // owner and the creation time is renewed. Saving a draft with isDraft off turns it into a
      // template.
      const record = body.has('templateID')
        ? Object.assign(editable(body.number('templateID'), userID), fields)
        : addTemplate(demo, fields)
      return { success: true, template: toWire(demo, record, userID) }
    })

    api.post(`templates/deleteTemplate_${kind}`, ({ body, userID }) =>
      remove(editable(body.number('templateID'), userID)),
    )
  }
}
