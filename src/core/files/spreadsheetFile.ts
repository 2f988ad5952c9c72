import { base64ToBlob } from '@/lib/dom/base64ToBlob'
import { isRecord } from '@/lib/wire'
import { RefusedError } from '../http/answers'
import { saveFile } from './saveFile'

const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
/** Tells a spreadsheet program that the text is UTF-8. */
const BYTE_ORDER_MARK = '\uFEFF'
/** A workbook is a zip archive, and this is how one begins. A refusal in plain words can pass for Base64. */
const WORKBOOK = /^UEs/

/** An export answers with the text of a CSV file, or with a workbook in Base64. Anything else is a refusal. */
export function spreadsheetFile(stem: string, answer: unknown): File {
  if (isRecord(answer) && typeof answer.csv === 'string') {
    return new File([BYTE_ORDER_MARK, answer.csv], `${stem}.csv`, { type: 'text/csv' })
  }
  if (typeof answer !== 'string' || !WORKBOOK.test(answer)) throw new RefusedError(answer)
  return new File([base64ToBlob(answer, XLSX)], `${stem}.xlsx`, { type: XLSX })
}

/** Saves what an export answers, and opens it. A refusal rejects, and saves nothing. */
export async function saveSpreadsheet(stem: string, answer: unknown): Promise<void> {
  const file = spreadsheetFile(stem, answer)
  await saveFile(file.name, file)
}
