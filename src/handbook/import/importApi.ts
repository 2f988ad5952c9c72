import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { toNumber, toText, type WireFields, readEach, type WireList, type WireNumber } from '@/lib/wire'

/** What an import from the wiki has brought into one category. */
export interface ImportedCategory {
  /** The category as the server names it, to be handed back. */
  category: WireNumber
  articles: number
  /** Those that the wiki no longer shows. */
  inactive: number
  lastImportState: string
}

type WireImported = WireFields<'category' | 'articles' | 'inactive', WireNumber> &
  WireFields<'lastImportState', string>

export interface InactiveArticle {
  sourceID: string
  title: string
}

const toImported = ({ category, articles, inactive, lastImportState }: WireImported): ImportedCategory => ({
  category: category ?? 0,
  articles: toNumber(articles),
  inactive: toNumber(inactive),
  lastImportState: toText(lastImportState),
})

const send = (endpoint: string, body: object) => ajax(endpoint).post(body).then(ensureNotRefused)

/** The server fetches and imports the articles. */
export const importApi = {
  /** `ticket` names the uploaded file, `url` and `fileUrl` the places of the articles' pictures and files. */
  importFile: (source: { url: string; fileUrl: string; categoryID: number; ticket: string; zubID: number }) =>
    send('handbook/import/articles', source),

  importByTag: (source: { tag: string; categoryID: number; zubID: number; brand: string }) =>
    send('confluence/articles/import', source),
  update: (zubID: number, category: WireNumber) => send('confluence/articles/update', { zubID, category }),
  show: (zubID: number, showInactive: 'Y' | 'N') => send('confluence/articles/show', { zubID, showInactive }),

  imported: (zubID: number): Promise<ImportedCategory[]> =>
    ajax<{ importedDataCount?: WireList<WireImported> }>('confluence/articles/countDetails')
      .post({ zubID })
      .then((answer) => readEach(ensureHolds(answer, 'importedDataCount').importedDataCount, toImported)),
  inactive: (zubID: number, category: WireNumber): Promise<InactiveArticle[]> =>
    ajax<{ inactiveList?: WireList<Record<string, unknown>> }>('confluence/articles/inactive')
      .post({ zubID, category })
      .then((answer) =>
        readEach(ensureHolds(answer, 'inactiveList').inactiveList, ({ sourceID, title }) => ({
          sourceID: toText(sourceID),
          title: toText(title),
        })),
      ),
}
