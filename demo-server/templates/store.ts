/*
 * Keeps the template and draft records of a demo in a map by ID and numbers new ones.
 */
import type { TemplateOptions } from '@/common/templates/templateRecord'
import { defineState, type Demo } from '../state'

/** A template or a draft. Its content is the hidden task `itemID`. */
export interface DemoTemplate {
  ID: number
  itemType: string
  itemID: number
  zubID: number
  ownerID: number
  title: string
  description: string
  categoryID: number
  createTime: number
  isDraft: boolean
  options: TemplateOptions
}

export const templatesOf = defineState(() => ({ records: new Map<number, DemoTemplate>(), lastID: 0 }))

export function addTemplate(demo: Demo, fields: Omit<DemoTemplate, 'ID'>): DemoTemplate {
  const store = templatesOf(demo)
  // Counting up before use makes 1 the first ID, so 0 can stand for no template. IDs of deleted
  // records are not reused.
  const record = { ...fields, ID: ++store.lastID }
  store.records.set(record.ID, record)
  return record
}
