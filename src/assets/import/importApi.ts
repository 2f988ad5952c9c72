/*
 * Holds the requests for importing assets from a spreadsheet. An uploaded file, named by its
 * ticket, comes back as recognised rows, and the rows that are to be imported are later sent back
 * in the same shape. The custom columns are asked for separately, so that the values of a row can
 * be found under their keys.
 */
import { postToAssets } from '@/common/assets/assetManagementApi'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { toList, type WireFlag, type WireNumber } from '@/lib/wire'

export interface ImportTarget {
  zubID: number
  assetTypeOption: 'multiple-types' | 'select-type'
  /** Only with "select-type". */
  assetTypeID?: number
}

/** A row as the server recognised it. It goes back unchanged, with all its other columns. */
export interface ImportRow extends Record<string, unknown> {
  name?: string
  assetTypeID?: WireNumber | null
  assetTypeName?: string | null
  roomLocation?: string | null
  duplicateEntryDB?: WireFlag
  duplicateEntryFile?: WireFlag
}

/** A custom field, and where a row holds its value. */
export interface CustomColumn {
  name: string
  /**
   * The property of an ImportRow under which the value is found, always as a string.
   */
  key: string
}

interface ColumnsAnswer {
  allCustomFieldsColumns?: (string | { name: string })[]
  cfDisplayIndexes?: WireNumber[]
}

export const importApi = {
  loadAssetSampleFile: (target: ImportTarget) => postToAssets('load/sample', target),

  async importAssets(target: ImportTarget, ticket: string): Promise<ImportRow[]> {
    const answer = await postToAssets<{ importDataList?: ImportRow[] }>('import/assets', {
      ticket,
      ...target,
    })
    return toList(ensureHolds(answer, 'importDataList').importDataList)
  },

  async allCustomFieldsColumns(zubID: number, assetTypeID?: WireNumber | null): Promise<CustomColumn[]> {
    const answer = await ajax<ColumnsAnswer>('customField/allCustomFields').post({
      zubID,
      assetTypeID,
      requestType: 'columnsOnly',
    })
    ensureHolds(answer, 'allCustomFieldsColumns')
    const keys = toList(answer.cfDisplayIndexes)
    // Names and keys belong together by position, so neither list may be sorted or filtered before
    // this.
    return toList(answer.allCustomFieldsColumns).map((column, index) => {
      const name = typeof column === 'string' ? column : column.name
      // For the columns "Colour" and "Size" with the indexes [12], the first gets the key "12" and
      // the second falls back to its name, "Size". An index of 0 is kept, since only a missing one
      // is replaced.
      return { name, key: String(keys[index] ?? name) }
    })
  },

  saveAssets: (zubID: number, assetsData: ImportRow[]) => postToAssets('save/assets', { assetsData, zubID }),
}
