import type { Api } from '../api'
import { refuse } from '../refusals'
import { requestedArticle } from './access'
import { compareTexts } from './compare'
import { currentOf, type DemoArticle } from './store'
import { toVersion } from './wire'

const versionOf = ({ versions }: DemoArticle, number: number) =>
  versions.find(({ version }) => version === number) ?? refuse('version not found')

export function versionRoutes(api: Api): void {
  const { demo } = api

  api.post('article/getArticleVersions/:articleID', (call) => {
    const { params, body } = call
    const article = requestedArticle(demo, params.number('articleID'), call)
    const wanted = body.has('versionNumber')
      ? [versionOf(article, body.number('versionNumber'))]
      : article.versions.filter(({ isMinor }) => !isMinor || !body.flag('onlyNewVersions'))
    const versions = wanted.map((version) => toVersion(demo, version, body.flag('withText')))
    return { success: true, versions: versions.reverse() }
  })

  function comparison(article: DemoArticle, first: number, second: number) {
    const [older, newer] = [first, second].sort((a, b) => a - b).map((number) => versionOf(article, number))
    return { success: true, versionComparison: compareTexts(older?.text ?? '', newer?.text ?? '') }
  }
  api.post('article/showArticleVersionComparison/:articleID', (call) => {
    const { params, body } = call
    const article = requestedArticle(demo, params.number('articleID'), call)
    return comparison(article, body.number('versionA'), body.number('versionB'))
  })
  api.get('article/compare-to-parent/:articleID', (call) => {
    const article = requestedArticle(demo, call.params.number('articleID'), call)
    const number = call.query.number('version')
    const parent = article.versions.findLast(({ version, isMinor }) => version < number && !isMinor)
    return comparison(article, number, parent?.version ?? number)
  })

  api.post('article.json/:articleID/deleteVersion', (call) => {
    const article = requestedArticle(demo, call.params.number('articleID'), call, 'delete')
    const marked = call.body.numbers('versions')
    if (marked.includes(currentOf(article).ID)) refuse('the version in force stays')
    for (const version of article.versions) {
      if (marked.includes(version.ID)) version.trashUserID = call.userID
    }
    return { success: true }
  })
  api.post('article.json/:articleID/activateVersion', (call) => {
    const article = requestedArticle(demo, call.params.number('articleID'), call, 'delete')
    const version = article.versions.find(({ ID }) => ID === call.body.number('versionID'))
    if (!version) return refuse('version not found')
    version.trashUserID = null
    return { success: true }
  })
}
