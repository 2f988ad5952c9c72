/*
 * Turns each sketch into a stored article with its drawing, its versions, its read times and an
 * entry in the past notifications. The article has to come first, because versions are appended to
 * it and numbered by how many it already has. That makes the order of the calls the history
 * itself: earlier texts, then the text in force, then a proposal.
 */
import { HOUR } from '../../clock'
import { addFile } from '../../files/store'
import { ZUB } from '../../hotel/ids'
import { pastOf } from '../../notifications/past'
import type { Demo } from '../../state'
import { createPool } from '../../uploads/pools'
import { addArticle, addVersion } from '../store'
import { toDemoItem } from '../wire'
import { articles } from './articles'
import { drawings } from './drawings'
import type { ArticleSketch } from './sketch'

function add(demo: Demo, sketch: ArticleSketch): void {
  // What is named here belongs to the versions or is handled below; the rest goes to the article
  // as it is. A new article field in a sketch therefore needs no change here, while a new version
  // field must be taken out by name. The trashUserID stays in the rest, so "Late check-out" is in
  // the trash as an article, not as a version.
  const {
    drawing,
    earlier = [],
    proposed,
    readBy = [],
    title,
    text,
    tags,
    createrID,
    createTime,
    ...place
  } = sketch
  // The default stands before the spread, so a sketch with a zubID of its own, like the pool
  // checks, keeps it.
  const article = addArticle(demo, { zubID: ZUB.city, ...place })
  // Without a drawing, file and poolID stay undefined and the image is an empty string, so the
  // steps below need no case of their own.
  const file =
    drawing && addFile(demo, { title: `${title}.svg`, mimeType: 'image/svg+xml', content: drawings[drawing] })
  const image = file
    ? `<img src="/${file.fileName}?h=${file.hash}&amp;i=${file.ID}" width="640" alt="${title}">`
    : ''
  const poolID = file && createPool(demo, [file])
  const version = { title, tags, createrID, createTime, poolID }

  // Title, tags, creator and pool come from the article unless the earlier version states its own.
  // The cleaning order gets versions 1 and 2 here, and its present text becomes version 3.
  for (const past of earlier) addVersion(demo, article, { ...version, ...past })
  addVersion(demo, article, { ...version, text: text.replace('[drawing]', image) })
  if (proposed) {
    // Has to be added last, because pendingOf looks at the last version only. Its approval must be
    // set: with an empty one it would count as the version in force. Tags are not taken over from
    // the article, so a proposal without them has none.
    addVersion(demo, article, { poolID, ...proposed, text: proposed.text.replace('[drawing]', image) })
  }
  // Every reader gets the same time, five hours after the text in force was written.
  for (const userID of readBy) article.readTimes[userID] = createTime + 5 * HOUR
  pastOf(demo).push({
    item: toDemoItem(demo, article),
    toldIDs: readBy,
    actorID: createrID,
    time: createTime,
    actionType: 'create',
    text: 'wrote this',
  })
}

export function seedHandbook(demo: Demo): void {
  // The list is built anew for each demo, so its times are worked out when the demo is seeded.
  for (const sketch of articles()) add(demo, sketch)
}
