/*
 * Turns the address of a datatable placeholder into settings, and those settings into headers and
 * rows of cells. `readConfig` parses the address without any request. `loadDatatable` then loads
 * the meta types, posts the filter and builds one row per returned object, with cells in the order
 * of the columns. The cells are data, not markup, so `cellOf` has to sort the stored strings into
 * pictures, links and text.
 */
import { loadable } from '@/core/files/fileAddress'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { apiBase } from '@/core/http/apiBase'
import { metaStructure } from '@/core/reference/metaStructure'
import { t } from '@/i18n/lang'
import { decodeLeniently } from '@/lib/addressPieces'
import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { getItemURL } from '@/shell/items/itemUrl'

export interface DatatableConfig {
  /** Each a meta type's ID, or "%title". */
  columns: string[]
  headers?: string[]
  filter: string[]
  limit?: number
  isList: boolean
}

export type Cell = { text: string; href?: string } | { image: string }

interface ListObject {
  type: string
  ID: WireNumber
  curentVersion?: { title?: string }
}

interface ListObjectsAnswer {
  success?: boolean
  objects?: WireList<ListObject>
  /** By the object's type, its ID and the meta type's ID. */
  metaData?: Record<string, Record<string, Record<string, WireNumber[] | undefined> | undefined> | undefined>
}

/** Reads a placeholder's source, such as "…?c|%25title,4&h|Name,Floor&f|4:2&m|10". */
export function readConfig(source: string): DatatableConfig {
  // Without a question mark, `indexOf` gives -1 and the whole source is read as settings.
  const parts = decodeLeniently(source.slice(source.indexOf('?') + 1)).split('&')
  const valuesOf = (key: string) =>
    parts
      .findLast((part) => part.startsWith(`${key}|`))
      ?.split('|')[1]
      ?.split(',')
  // A missing or zero `m` becomes undefined, and `slice(0, undefined)` later keeps all rows;
  // `m|10` keeps ten.
  return {
    columns: valuesOf('c') ?? [],
    headers: valuesOf('h'),
    filter: valuesOf('f') ?? [],
    limit: toNumber(valuesOf('m')?.[0]) || undefined,
    isList: parts.includes('l'),
  }
}

export function cellOf(value: string): Cell {
  // The capture leaves out the slash before `uploads/`, as the base goes directly in front. The
  // value is matched as text, not parsed, so `&amp;` has to be undone by hand.
  const image = /^<img[^>]*\ssrc=["']\/(uploads\/[^"']*)/.exec(value)?.[1]
  if (image) return { image: loadable(apiBase.get() + image.replaceAll('&amp;', '&')) }
  if (!value.startsWith('/uploads/')) return { text: value }
  // `/uploads/b.pdf?title=Plan` shows "Plan"; without a query the text is the file name, "b.pdf".
  const name = /\?(.+)/s.exec(value)?.[1]?.replace('title=', '') ?? value.slice(value.lastIndexOf('/') + 1)
  return { text: decodeLeniently(name), href: value }
}

export async function loadDatatable(config: DatatableConfig): Promise<{ headers: string[]; rows: Cell[][] }> {
  const { types } = await metaStructure.load()
  const answer = await ajax<ListObjectsAnswer>('meta/getListObjects.json').post({
    f: config.filter.map(encodeURIComponent),
  })
  ensureHolds(answer, 'objects')

  const headerOf = (column: string) =>
    column === '%title' ? t('Title', 'tasks') : (types[column]?.name ?? column)

  function cellIn(object: ListObject, column: string): Cell {
    if (column === '%title')
      return { text: object.curentVersion?.title ?? '', href: `#!${getItemURL(object)}` }
    return cellOf(toList(answer.metaData?.[object.type]?.[object.ID]?.[column]).join(', '))
  }

  return {
    headers: config.headers ?? config.columns.map(headerOf),
    rows: toList(answer.objects)
      .slice(0, config.limit)
      .map((object) => config.columns.map((column) => cellIn(object, column))),
  }
}
