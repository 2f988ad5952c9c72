/*
 * Creates, changes, moves and deletes handbook categories by editing the shared trees in place.
 * Each handler first calls requestedPath, which turns an ID from the request into a category and
 * its path and checks the member's right on that tree. The path also supplies the parent, from
 * which a category must be detached when it moves or goes.
 */
import type { WireHandbookFields } from '@/core/reference/handbookCategories'
import type { Api, Call } from '../api'
import type { Fields } from '../fields'
import { hasRight, memberOf } from '../hotel/hotel'
import { referenceOf } from '../reference/seed'
import { flatten, node, pathTo, type DemoNode } from '../reference/tree'
import { refuse } from '../refusals'
import { articlesOf } from './store'

type Category = DemoNode<WireHandbookFields>

/**
 * A missing field becomes null, which means the category inherits from above. A field that is sent
 * becomes a set of its own, even if nobody is in it.
 */
const rightsIn = (body: Fields, name: string) => {
  if (!body.has(name)) return null
  const set = body.record(name)
  return { user: set.numbers('user'), groups: set.numbers('group') }
}

const templateIn = (body: Fields) => ({
  defaultTemplateID: body.has('defaultTemplateID') ? body.number('defaultTemplateID') : null,
})

export function categoryRoutes(api: Api): void {
  const { demo } = api
  const forest = () => referenceOf(demo).handbookCategories

  /** From the root down to the category that a field names, if the member may manage its tree. */
  function requestedPath({ body, userID }: Call, field: string): [Category, Category[]] {
    const path = pathTo(forest(), body.number(field))
    const zubID = [...forest()].find(([, root]) => root === path[0])?.[0] ?? 0
    if (!hasRight(memberOf(demo, userID), zubID, 'handbook', 'category')) refuse('no access')
    return [path.at(-1) ?? refuse('category not found'), path]
  }

  api.post('handbook/createCategory', (call) => {
    const [parent] = requestedPath(call, 'parentID')
    // IDs are unique across all trees, not just within one: if 41 is the highest anywhere, the new
    // category gets 42.
    const lastID = Math.max(...[...forest().values()].flatMap(flatten).map(({ ID }) => ID))
    parent.children.push(node(lastID + 1, call.body.text('name'), [], templateIn(call.body)))
    return { success: true }
  })

  api.post('handbook/changeCategory', (call) => {
    const { body } = call
    const [category, path] = requestedPath(call, 'categoryID')
    // Setting 0 is stored as 0 and stops inheritance, 1 stores the approvers that were sent, and
    // any other value stores null and inherits.
    const setting = body.number('approvalSetting')
    const approvers = setting === 1 ? rightsIn(body, 'approvalBy') : null
    category.name = body.text('name')
    category.fields = {
      readPermission: rightsIn(body, 'readRights'),
      editPermission: rightsIn(body, 'editRights'),
      approvalPermission: setting === 0 ? 0 : approvers,
      approveCount: body.has('approveCount') ? body.number('approveCount') : null,
      ...templateIn(body),
    }
    if (!body.has('newParent')) return { success: true }
    // The second call checks the right on the target's tree too, which may belong to another zub.
    const [target, targetPath] = requestedPath(call, 'newParent')
    if (targetPath.includes(category)) refuse('a category cannot lie in itself')
    const parent = path.at(-2)
    if (parent && parent !== target) {
      parent.children = parent.children.filter((child) => child !== category)
      target.children.push(category)
    }
    return { success: true }
  })

  api.post('handbook/deleteCategory', (call) => {
    const [category, path] = requestedPath(call, 'categoryID')
    const parent = path.at(-2) ?? refuse('a root stays')
    // The children move up behind the remaining siblings, and the articles follow below, so
    // nothing is left pointing at a category that is gone.
    parent.children = [...parent.children.filter((child) => child !== category), ...category.children]
    for (const article of articlesOf(demo)) {
      if (article.categoryID === category.ID) article.categoryID = parent.ID
    }
    return { success: true }
  })
}
