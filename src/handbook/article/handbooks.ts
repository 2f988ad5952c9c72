import { ajax, placeOfEntry, type StoredPlace } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { path } from '@/lib/path'
import {
  readEach,
  toFlag,
  toList,
  toNumber,
  toWords,
  type WireFlag,
  type WireList,
  type WireNumber,
  type WireWords,
} from '@/lib/wire'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { readBack } from '@/shell/list/paging/readBack'
import { toArticleDetail, type ArticleAnswer, type ArticleDetail } from './articleAnswer'
import { toArticle, toVersion, type ArticleRecord, type WireArticle, type WireVersion } from './articleRecord'

type Subject = Pick<ArticleRecord, 'ID'>

interface VersionQuery {
  /** All versions when there is none. */
  versionNumber?: number
  withText?: boolean
  /** Leaves out the minor changes. */
  onlyNewVersions?: boolean
}

interface WireReader {
  createrID?: WireNumber
  createTime?: WireNumber
  roles?: WireWords
  userState?: WireWords
}

export interface DeletionVotes {
  voterIDs: number[]
  /** How many have agreed, and how many have to. */
  accepted: number
  needed: number
}

/** The form in which the lists of people read who has read the article. */
function toReader({ createrID, createTime, roles, userState }: WireReader) {
  const words = toWords(roles)
  return {
    recipientID: toNumber(createrID),
    recipientType: 'projectUser',
    roles: words.length ? words : toWords(userState),
    readTime: toNumber(createTime),
  }
}

export type ArticleReader = ReturnType<typeof toReader>

const detailRequest = (ID: number, place?: StoredPlace) =>
  ajax<ArticleAnswer>(path`article.json/${ID}`, { place })
const comparisonIn = (answer: { versionComparison?: string | null }) =>
  ensureSuccess(answer).versionComparison ?? ''

/** The endpoints of handbook articles. A refusal rejects. */
export const handbooks = {
  /** `isHelpZub` is the address's text until an answer has said it. */
  detail: (ID: number, isHelpZub?: boolean | string): Promise<ArticleDetail> =>
    detailRequest(ID).post({ isHelpZub }).then(toArticleDetail),
  /** The stored answer first, then the fresh one. */
  cachedDetail: (ID: number, isHelpZub?: boolean | string) =>
    detailRequest(ID, placeOfEntry('article', ID)).postc({ isHelpZub }).map(toArticleDetail),
  /** For the form that changes the article. */
  formAnswer: (ID: number): Promise<ArticleAnswer> => detailRequest(ID).get(),
  /** Changes the article with that ID, or makes a new one. The server may confirm the save without naming the article. */
  async save(ID: number | undefined, body: object): Promise<ArticleRecord | undefined> {
    const request = ajax<ArticleAnswer>(ID ? path`article/change/${ID}` : 'article/create').post(body)
    const { article } = ensureHolds(await request, 'article')
    return article ? toArticle(article) : undefined
  },

  /** The articles of one category, the newest first, back to `newestID`. */
  newestIn(place: { zubID: number; categoryID?: number }, newestID?: number): Promise<ArticleRecord[]> {
    const query = { ...place, sort: 'createTimeDesc', sortFirst: 'articlesFirst' }
    const request = ajax<PageAnswer & { results?: WireList<WireArticle> }>('handbook.json')
    return readBack(
      async (first) => ensureHolds(await request.post({ ...query, first }), 'results'),
      ({ results }) =>
        readEach(results, (entry) => entry)
          .filter(({ itemType }) => itemType === 'article')
          .map(toArticle),
      ({ ID }) => ID,
      newestID,
    )
  },

  languages: (): Promise<{ ID: string; name: string }[]> =>
    ajax<{ languages?: WireList<{ ID: WireNumber; name: string }> }>('article/getAvailableLanguages')
      .post()
      .then((answer) =>
        readEach(ensureHolds(answer, 'languages').languages, ({ ID, name }) => ({ ID: String(ID), name })),
      ),
  /** The articles that say the same in other languages, this one among them. */
  langGroup: ({ ID, langGroup }: ArticleRecord): Promise<ArticleRecord[]> =>
    ajax<{ langGroup?: WireList<WireArticle> }>(path`article.json/${ID}/langGroup`)
      .post({ langGroup })
      .then((answer) => toList(ensureHolds(answer, 'langGroup').langGroup).map(toArticle))
      .then((articles) => articles.filter(({ trash }) => !trash)),
  /** Who has read the version in force. */
  readers: ({ ID, curentVersion }: ArticleRecord): Promise<ArticleReader[]> =>
    ajax<{ recipients?: WireList<WireReader> }>(path`article/getArticleVersionRead/${ID}`)
      .post({ versionNumber: curentVersion.version })
      .then((answer) => toList(ensureHolds(answer, 'recipients').recipients).map(toReader)),

  getArticleVersions: (
    { ID }: Subject,
    { versionNumber, withText = false, onlyNewVersions = true }: VersionQuery = {},
  ) =>
    ajax<{ success?: boolean; versions?: WireList<WireVersion> }>(path`article/getArticleVersions/${ID}`)
      .post({ versionNumber: versionNumber ?? null, withText, onlyNewVersions })
      .then((answer) => toList(ensureSuccess(answer).versions).map(toVersion)),
  /** Markup that shows what was put in and what was taken out. */
  compareArticleVersions: ({ ID }: Subject, versionA: number, versionB: number): Promise<string> =>
    ajax<{ versionComparison?: string }>(path`article/showArticleVersionComparison/${ID}`)
      .post({ versionA, versionB })
      .then(comparisonIn),
  compareToParentVersion: ({ ID }: Subject, version: number): Promise<string> =>
    ajax<{ versionComparison?: string }>(path`article/compare-to-parent/${ID}?version=${version}`)
      .get()
      .then(comparisonIn),
  deleteVersions: ({ ID }: Subject, versions: readonly number[]) =>
    ajax(path`article.json/${ID}/deleteVersion`)
      .post({ versions })
      .then(ensureNotRefused),
  activateVersion: ({ ID }: Subject, versionID: number) =>
    ajax(path`article.json/${ID}/activateVersion`)
      .post({ versionID })
      .then(ensureNotRefused),

  approve: ({ ID }: Subject) =>
    ajax('article/approveArticle').post({ articleID: ID, approval: true }).then(ensureSuccess),
  /** `infoText` tells the author why. Markup. */
  decline: ({ ID }: Subject, infoText: string) =>
    ajax('article/approveArticle').post({ articleID: ID, approval: false, infoText }).then(ensureSuccess),
  /** Gives up a proposed version, and with it an article that has no other. */
  finallyDecline: ({ ID }: Subject): Promise<{ articleDeleted: boolean }> =>
    ajax<{ success?: boolean; articleDeleted?: WireFlag }>('article/finallyDeclineArticle')
      .post({ articleID: ID })
      .then((answer) => ({ articleDeleted: toFlag(ensureSuccess(answer).articleDeleted) })),
  /** The article was read again and is still right. */
  updateReview: ({ ID }: Subject) =>
    ajax('article/updateReview').post({ articleID: ID }).then(ensureNotRefused),
  /** The same, before anybody was asked to. */
  review: ({ ID }: Subject) => ajax('article/review').post({ articleID: ID }).then(ensureNotRefused),

  /** The IDs are numbers, so no address can name another endpoint. */
  delete: ({ ID }: Subject) =>
    ajax(path`article/delete/${ID}`)
      .get()
      .then(ensureNotRefused),
  observe: ({ ID }: Subject) => ajax('article/observe').post({ id: ID }).then(ensureNotRefused),

  deletionVotes: async ({ ID }: Subject): Promise<DeletionVotes> => {
    const answer = await ajax<{
      deletionApprovals?: WireList<{ reviewerID?: WireNumber; reviewResult?: string }>
      deletionApprovalCount?: WireNumber
    }>(path`article.json/${ID}/getDeletionApprovals`).post()
    const votes = toList(ensureHolds(answer, 'deletionApprovals').deletionApprovals)
    return {
      voterIDs: votes.map(({ reviewerID }) => toNumber(reviewerID)),
      accepted: votes.filter(({ reviewResult }) => reviewResult === 'approveDeletion').length,
      needed: toNumber(answer.deletionApprovalCount),
    }
  },
  voteOnDeletion: ({ ID }: Subject, approval: boolean) =>
    ajax(path`article.json/${ID}/deletionApproval`)
      .post({ approval })
      .then(ensureNotRefused),
}
