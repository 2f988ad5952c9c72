/*
 * Calls the server's minibar endpoints, for counting and charging as well as for managing types
 * and articles. Requests go through `get` or `post`, which check the answer for a refusal. Only
 * `searchMinibar` reshapes its answer, into records with real numbers; the other calls hand on
 * what the check gives. Minibars and stock changes come back side by side, and
 * `updateConsumptionState` merges them.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'

interface MinibarArticle {
  ID: number
  title: string
  price: number
  /**
   * How many were consumed. Articles with 0 are left out of charges and of the consumption text.
   */
  used: number
}

/**
 * `searchMinibar` leaves `isBooked` unset; `updateConsumptionState` sets it, to true if a change
 * names one of the articles.
 */
export interface MinibarRecord {
  ID: number
  minibarTypeID: number
  title?: string
  articles: MinibarArticle[]
  /** By a stock change of the day. Without one, it may still have to be counted. */
  isBooked?: boolean
}

/**
 * `articleCount` is a total and not a difference: it replaces the article's `used`. If several
 * changes name one article, the last counts, so 2 and then 5 give 5, not 7.
 */
export interface StockChange {
  articleID: number
  articleCount: number
}

/**
 * `chargesOf` builds the charges from the articles with a count: 3 of one and 0 of another make a
 * single charge.
 */
export interface ChargeRequest {
  unitID: number
  minibarID: number
  /** Left out to state that nothing was consumed. */
  charges?: { articleID: number; count: number }[]
}

/**
 * As it comes over the wire, before the numbers are converted. Of the two lists, `searchMinibar`
 * insists only on `minibarList`.
 */
export interface SearchAnswer {
  minibarList?: {
    ID: WireNumber
    minibarTypeID: WireNumber
    title?: string
    articles?: { ID: WireNumber; title: string; price?: WireNumber; used?: WireNumber }[]
  }[]
  /**
   * Tied to the keys of `StockChange`: a field added there is expected here too, and has to be
   * converted in `searchMinibar`.
   */
  minibarStockChanges?: Record<keyof StockChange, WireNumber>[]
}

interface ArticleData {
  title: string
  price: WireNumber
  commodityID: WireNumber
}

const get = (endpoint: string) => ajax(endpoint).get().then(ensureNotRefused)
const post = <Answer>(endpoint: string, body?: object) =>
  ajax<Answer>(endpoint).post(body).then(ensureNotRefused)
/**
 * Picks these three, so that other properties of an object passed in, such as its ID, don't reach
 * the server.
 */
const articleFields = ({ title, price, commodityID }: ArticleData) => ({ title, price, commodityID })
/**
 * Makes a call for one action on a type. `typeID` goes into the address and stays in the body:
 * `addArticleToMinibar({ typeID: 4 })` posts to minibar/minibarType/4/addArticle.
 */
const onType = (action: string) => (data: { typeID: number }) =>
  post(path`minibar/minibarType/${data.typeID}/${action}`, data)

/** A refusal rejects. */
export const minibarApi = {
  /** `date` is "DD.MM.YYYY". */
  async searchMinibar(query: { unitID: number; date?: string }) {
    // Two checks in a row: `post` has dealt with a refusal before the list is looked for.
    const answer = ensureHolds(await post<SearchAnswer>('minibar/searchMinibar', query), 'minibarList')
    const minibarList = readEach(answer.minibarList, (minibar): MinibarRecord => ({
      ID: toNumber(minibar.ID),
      minibarTypeID: toNumber(minibar.minibarTypeID),
      title: minibar.title,
      articles: readEach(minibar.articles, ({ ID, title, price, used }) => ({
        ID: toNumber(ID),
        title,
        price: toNumber(price),
        used: toNumber(used),
      })),
    }))
    // The IDs must be numbers like those of the articles, because the two are matched with `===`:
    // "12" would never find 12.
    const minibarStockChanges = readEach(answer.minibarStockChanges, (change): StockChange => ({
      articleID: toNumber(change.articleID),
      articleCount: toNumber(change.articleCount),
    }))
    return { minibarList, minibarStockChanges }
  },
  debitMinibarStock: (data: ChargeRequest) => post('minibar/debitMinibarStock', data),
  // `minibarID` is sent twice, in the address and within the body.
  resetMinibarStock: (data: { minibarID: number; typeID: number; unitID: number }) =>
    post(path`minibar/resetMinibarStock/${data.minibarID}`, data),

  // The administration of types and articles.
  listTypes: () => get('minibar/listTypes'),
  listArticles: () => get('minibar/listArticles'),
  roomsWithMinibar: () => get('minibar/roomsWithMinibar'),
  createMinibarType: (data: object) => post('minibar/type/create', data),
  // Here the ID is in the address alone; `data` goes out as it was passed.
  editMinibarType: (ID: number, data: object) => post(path`minibar/editType/${ID}`, data),
  minibarTypeInfo: (ID: number, data?: object) => post(path`minibar/typeInfo/${ID}`, data),
  createMinibarArticle: (data: ArticleData) => post('minibar/createArticle', articleFields(data)),
  editMinibarArticle: (ID: number, data: ArticleData) =>
    post(path`minibar/editArticle/${ID}`, articleFields(data)),
  addArticleToMinibar: onType('addArticle'),
  updateArticleCount: onType('updateArticleCount'),
  removeArticleToMinibar: onType('removeArticle'),
  // Unlike the calls made by `onType`, the address names no type and `data` isn't typed to hold
  // one.
  updateTypeLinkedArticles: (data: object) => post('minibar/saveMinibarType', data),
  deleteType: (ID: number) => post(path`minibar/deleteType/${ID}`),
  deleteArticle: (ID: number) => post(path`minibar/deleteArticle/${ID}`),
  createCharge: (data: object) => post('minibar/createCharge', data),
  listCommodities: (data?: object) => post('minibar/listCommodities', data),
  consumptionExport: (data: object) => post('minibar/consumptionExport', data),
}
