/*
 * Imports assets from a CSV file in two steps. The first request reads the uploaded file and
 * returns a preview with the types and locations it could match and with marks for duplicates, but
 * stores nothing. The second takes rows from its body and stores them as assets. Custom fields
 * travel between the two as raw text under `cf_` and their ID; `valueOf` checks them in the first
 * step and converts them in the second.
 */
import type { ImportRow } from '@/assets/import/importApi'
import type { Api } from '../api'
import type { Fields } from '../fields'
import { filesOf } from '../files/store'
import { referenceOf } from '../reference/seed'
import { flatten, pathTo, type DemoNode } from '../reference/tree'
import { Refusal } from '../refusals'
import { dataTypesOf, type DemoCustomField } from '../types/dataTypes'
import { ticketsOf } from '../uploads/pools'
import { requireRight } from './access'
import { newAsset } from './model'
import { assetsOf } from './seed'
import { customFieldsOf } from './typeRoutes'

/** "5.12.2026" as "2026-12-05". */
const isoDay = (day: string) =>
  day.replace(/^(\d\d?)\.(\d\d?)\.(\d{4})$/, (_, date: string, month: string, year: string) =>
    [year, month.padStart(2, '0'), date.padStart(2, '0')].join('-'),
  )

/** A cell as a custom field of that type stores it. */
function valueOf({ name, fieldType }: Pick<DemoCustomField, 'name' | 'fieldType'>, cell: string) {
  const [day = '', time = '00:00'] = cell.split(' ')
  // A time without a zone is read as local time. The result is in seconds, and NaN if the cell
  // holds no date.
  const moment = Date.parse(`${isoDay(day)}T${time}`) / 1000
  // All readings are tried, but only the one for the field's type is used, so a NaN in the others
  // does no harm. The date passes its NaN on for the check below to find. "12,5" becomes 12.5, and
  // a word that is not listed for `bool` counts as false.
  const values: Record<string, object> = {
    number: { numberValue: Number(cell.replace(',', '.')) },
    date: { dateValue: Number.isNaN(moment) ? moment : isoDay(day) },
    datetime: { datetimeValue: moment },
    text: { textValue: cell },
    bool: { booleanValue: /^(1|x|y|yes|true)$/i.test(cell) },
  }
  // An empty cell gives an object without a value and is thus accepted for every type.
  const value = cell ? (values[fieldType] ?? { stringValue: cell }) : {}
  if (Object.values(value).some(Number.isNaN))
    throw new Refusal(422, { success: false, error: `The column "${name}" cannot hold "${cell}".` })
  return value
}

/** The one node of that name, or else the text that says why there is none. */
function match(root: DemoNode | undefined, name: string, kind: 'Type' | 'Location') {
  // Two hits are enough to know that a name is ambiguous. Upper and lower case do not matter.
  const [first, second] = (root ? flatten(root) : []).filter(
    (node) => node.name.toLowerCase() === name.toLowerCase(),
  )
  if (first && !second) return first
  // ID 0 marks a row without a match, and the name carries the reason. An empty name stays empty,
  // without a message.
  return { ID: 0, name: name && (second ? `Ambiguous ${kind.toLowerCase()}` : `${kind} not found`) }
}

/** The demo reads plain CSV with a heading row, and no quoted cells. */
function readTable(text: string): Map<string, string>[] {
  // A single semicolon anywhere in the text makes it the separator, so commas may then stand
  // within cells.
  const separator = text.includes(';') ? ';' : ','
  const lines = text.trim().split(/\r?\n/)
  const [headings = [], ...rows] = lines.map((line) => line.split(separator).map((cell) => cell.trim()))
  if (!headings.includes('Name'))
    throw new Refusal(422, { success: false, error: 'The file has no column "Name".' })
  // Cells missing at the end of a row become empty texts, and cells beyond the headings are
  // dropped.
  return rows.map((cells) => new Map(headings.map((heading, index) => [heading, cells[index] ?? ''])))
}

export function importRoutes(api: Api): void {
  const { demo } = api
  const state = () => assetsOf(demo)

  // Without a type, the custom fields of all assets in the zub are offered.
  const columnsOf = (body: Fields) =>
    body.has('assetTypeID')
      ? customFieldsOf(demo, body.number('assetTypeID'))
      : [...dataTypesOf(demo).fields.values()].filter(
          ({ module, zubID }) => module === 'asset' && zubID === body.number('zubID'),
        )

  api.post('customField/allCustomFields', ({ body }) => ({
    success: true,
    allCustomFieldsColumns: columnsOf(body),
    cfDisplayIndexes: columnsOf(body).map(({ ID }) => `cf_${ID}`),
  }))

  api.post('assetManagement/load/sample', ({ body }) => {
    const type = body.has('assetTypeID') ? {} : { Type: 'Safe' }
    const sample = {
      Name: 'Safe, back office',
      ...type,
      Location: 'Reception',
      Make: 'Halvern',
      Model: 'SX 40',
    }
    // The custom fields get headings but no cells in the sample row, which `readTable` accepts.
    // The `Type` column is left out if the request already names a type.
    const headings = [...Object.keys(sample), ...columnsOf(body).map(({ name }) => name)]
    return { csv: `${headings.join(';')}\n${Object.values(sample).join(';')}\n` }
  })

  api.post('assetManagement/import/assets', ({ body, userID }) => {
    const zubID = body.number('zubID')
    requireRight(demo, userID, zubID, 'write')
    // The last file added under the ticket counts. Where no file is found the text is empty, and
    // `readTable` refuses it for lack of a `Name` column.
    const upload = ticketsOf(demo).get(body.text('ticket'))?.added.at(-1)
    const rows = readTable(
      filesOf(demo)
        .get(upload?.ID ?? 0)
        ?.content.toString() ?? '',
    ).filter((row) => row.get('Name'))
    const chosen =
      body.text('assetTypeOption') === 'select-type'
        ? pathTo(state().types, body.number('assetTypeID')).at(-1)
        : undefined

    const importDataList = rows.map((row, index): ImportRow => {
      const name = row.get('Name')
      // Called only for its check: one cell that does not fit its field refuses the whole file.
      for (const field of columnsOf(body)) valueOf(field, row.get(field.name) ?? '')
      // A type chosen for the whole import outranks the column in the file.
      const type = chosen ?? match(state().types.get(zubID), row.get('Type') ?? '', 'Type')
      const place = match(referenceOf(demo).locations.get(zubID), row.get('Location') ?? '', 'Location')
      // Only the later of two equal names is marked within the file: A, B, A gives false, false,
      // true.
      return {
        ...Object.fromEntries(columnsOf(body).map((field) => [`cf_${field.ID}`, row.get(field.name)])),
        name,
        make: row.get('Make'),
        model: row.get('Model'),
        assetTypeID: type.ID,
        assetTypeName: type.name,
        locationID: place.ID,
        roomLocation: place.name,
        duplicateEntryDB: state().assets.some((asset) => asset.zubID === zubID && asset.name === name),
        duplicateEntryFile: rows.slice(0, index).some((earlier) => earlier.get('Name') === name),
      }
    })
    return { success: true, importDataList }
  })

  api.post('assetManagement/save/assets', ({ body, userID }) => {
    const zubID = body.number('zubID')
    requireRight(demo, userID, zubID, 'write')
    for (const row of body.records('assetsData')) {
      const asset = newAsset({
        ID: ++state().lastID,
        zubID,
        createrID: userID,
        name: row.text('name'),
        make: row.text('make', ''),
        model: row.text('model', ''),
        assetTypeID: row.number('assetTypeID'),
        locationID: row.number('locationID'),
      })
      // The fields follow the type of the row, so columns that belong to other types are not
      // stored. A field without a cell is kept with its ID alone.
      const values = customFieldsOf(demo, asset.assetTypeID).map((field) => ({
        customFieldID: field.ID,
        ...valueOf(field, row.text(`cf_${field.ID}`, '')),
      }))
      dataTypesOf(demo).values.set(asset.customFieldPoolID, values)
      state().assets.push(asset)
    }
    return { success: true }
  })
}
