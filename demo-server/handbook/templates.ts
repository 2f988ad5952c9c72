/*
 * Lets the article form start from templates, whose texts are kept as hidden articles in the same
 * store as the real ones. It first registers the functions by which the template code finds,
 * removes and dates such articles, then stores one hidden article and one template record for each
 * sketch, joined by itemID. Last, it makes a template the default of a handbook category where the
 * sketch names one.
 */
import { USER, ZUB } from '../hotel/ids'
import { HANDBOOK_CATEGORY, TEMPLATE_CATEGORIES } from '../reference/categories'
import { referenceOf } from '../reference/seed'
import { pathTo } from '../reference/tree'
import type { Demo } from '../state'
import { hoursAgo } from '../tasks/seed/sketch'
import { templateHostsOf } from '../templates/hosts'
import { addTemplate } from '../templates/store'
import { addArticle, addVersion, articlesOf, currentOf, findArticle, isHidden, removeArticle } from './store'

const sketches = [
  {
    name: 'Procedure',
    description: 'What to do, step by step',
    text: '<p>When and why we do this.</p><h2>Before you start</h2><p></p><h2>Steps</h2><ol><li></li></ol><h2>If something goes wrong</h2><p></p>',
  },
  {
    name: 'Recipe',
    description: 'Ingredients, allergens and preparation',
    text: '<p>For ten guests.</p><h2>Ingredients</h2><ul><li></li></ul><h2>Allergens</h2><p></p><h2>Preparation</h2><ol><li></li></ol>',
    categoryID: HANDBOOK_CATEGORY.kitchen,
  },
]

/** What the article form can start from. Articles about the kitchen begin as recipes. */
export function hostArticleTemplates(demo: Demo): void {
  // Gives undefined both for an unknown ID and for an ordinary article, so that find and remove
  // below can't reach an article that people read.
  const hidden = (ID: number) => [findArticle(demo, ID)].find((article) => article && isHidden(article))
  templateHostsOf(demo).set('article', {
    area: 'articleTemplate',
    find(itemID) {
      const article = hidden(itemID)
      if (!article) return undefined
      const { ID, zubID, categoryID } = article
      return { ID, zubID, categoryID, title: currentOf(article).title }
    },
    remove(itemID) {
      const article = hidden(itemID)
      if (article) removeArticle(demo, article)
    },
    // Takes any article, hidden or not, and gives the time of its version in force, or undefined
    // if there is none with that number.
    lastChange(key) {
      const article = findArticle(demo, Number(key))
      return article && currentOf(article).createTime
    },
    // One entry for each visible article whose version in force this user wrote, so a template
    // used twice appears twice, and articles begun without one give null.
    usedBy: (userID) =>
      articlesOf(demo)
        .filter((article) => currentOf(article).createrID === userID)
        .map(({ templateID }) => templateID),
  })

  // The position in sketches decides the template category: Procedure gets the first number plus
  // 1, Recipe plus 2. A sketch put in between would shift those after it.
  sketches.forEach(({ name, description, text, categoryID }, index) => {
    // The type is what keeps it out of articlesOf. Recipe is stored under the city root as well;
    // its own categoryID serves only for the default below.
    const item = addArticle(demo, {
      zubID: ZUB.city,
      categoryID: HANDBOOK_CATEGORY.cityRoot,
      type: 'TEMPLATE',
    })
    const createTime = hoursAgo(24 * 200)
    // The title is empty because the name is kept in the template record.
    addVersion(demo, item, { title: '', text, createrID: USER.manager, createTime })
    const { ID } = addTemplate(demo, {
      itemType: 'article',
      itemID: item.ID,
      zubID: ZUB.city,
      ownerID: USER.manager,
      isDraft: false,
      title: name,
      description,
      options: {},
      createTime,
      categoryID: TEMPLATE_CATEGORIES.article[0] + 1 + index,
    })
    // The last step of the path is the category itself. Its fields are copied before the ID is
    // added, so other settings remain; with an empty path nothing is set.
    const category = pathTo(referenceOf(demo).handbookCategories, categoryID ?? 0).at(-1)
    if (category) category.fields = { ...category.fields, defaultTemplateID: ID }
  })
}
