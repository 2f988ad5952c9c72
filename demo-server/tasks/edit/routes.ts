/*
 * Saves what the edit forms send. serve sets up an endpoint that passes the call to create or
 * change, then stores custom values, announces the save and answers with the event. Both ways read
 * the body with readContent, check it and only then take in files with attach, before the task
 * reaches the store. The routes also add files, locks and assets to tasks through extendTasks, and
 * let uploads find a task's pool.
 */
import type { Api, Call } from '../../api'
import { assetsOf } from '../../assets/seed'
import { now } from '../../clock'
import { hasRight, memberOf, zubIDsOf } from '../../hotel/hotel'
import { pathTo } from '../../reference/tree'
import { badRequest } from '../../refusals'
import type { Demo } from '../../state'
import { storeCustomValues } from '../../types/dataTypes'
import { createPool, embedAttachments, registerPoolFinder } from '../../uploads/pools'
import { isLocked } from '../../writeLocks/routes'
import { membersOf, rolesOn } from '../access'
import { carryOut } from '../actionRoutes'
import { announce } from '../announce'
import { categoryForest } from '../names'
import { extendTasks } from '../plugins'
import { fail, requestedTask } from '../requested'
import { addTask, findTask, hasDays } from '../store'
import {
  audience,
  isHidden,
  TASK_KINDS,
  withDefaults,
  type Audience,
  type DemoTask,
  type TaskContent,
} from '../task'
import { toEvent } from '../wire'
import { attach } from './attach'
import { readContent } from './readContent'
import { rewriteFollowing, rewriteOne } from './rewrite'

const MAX_HEADLINE = 255

/**
 * The area and the actions of which one is enough to create such an item. Types without an entry
 * use the area "tasks".
 */
const RIGHTS: Partial<Record<string, [area: string, ...actions: string[]]>> = {
  REPAIR: ['repair', 'createSelf', 'createOther'],
  GUEST: ['guest', 'createSelf', 'createOther'],
  WALK: ['walkthrough', 'write'],
  INSPECTION: ['inspection', 'write'],
  TOOL1: ['glitch', 'write'],
}

function dispatcherOf(demo: Demo, content: TaskContent): Audience | undefined {
  const path = pathTo(categoryForest(demo, content), content.categoryID)
  // The last category on the path that names a dispatcher decides, so one without its own takes
  // over that of a category before it.
  const set = path.findLast(({ fields }) => fields?.dispatcher)?.fields?.dispatcher
  return set ? audience(set.user?.map(Number), set.groups?.map(Number)) : undefined
}

/**
 * Hidden content only has to keep to the title length. Everything else needs a title that is more
 * than blanks, and somebody to do it.
 */
function check(demo: Demo, content: TaskContent): void {
  if (content.title.length > MAX_HEADLINE) fail(422, ['HEADLINE_TOO_LONG'])
  if (isHidden(content)) return
  if (!content.title.trim()) badRequest('head is missing')
  // Counts actual members, so a set that names only people who are no longer there is empty. A
  // dispatcher makes up for that, as recipients can follow later.
  const isForNobody = !membersOf(demo, content.zubID, content.realRecipients).length
  if (isForNobody && !dispatcherOf(demo, content)) fail(422, ['NO_VALID_USER_LEFT'])
}

function create(demo: Demo, { body, userID }: Call): DemoTask {
  const content = withDefaults(readContent(body, userID))
  const member = memberOf(demo, userID)
  const [area, ...actions] = RIGHTS[content.type] ?? ['tasks', 'createSelf', 'createOther']
  const mayCreate = actions.some((action) => hasRight(member, content.zubID, area, action))
  if (!mayCreate || !zubIDsOf(member).includes(content.zubID)) fail(403, ['no access'])
  check(demo, content)

  const dispatcher = dispatcherOf(demo, content)
  // A creater who is one of the dispatchers has nobody to wait for, so the task is stored without
  // a dispatcher.
  const waits = dispatcher && !membersOf(demo, content.zubID, dispatcher).includes(userID)
  // Comes after all checks, because attach creates a pool and alters the ticket; a refused save
  // leaves both alone.
  const attached = attach(demo, body.record('basicData').text('ticket', ''))
  return addTask(demo, { ...content, ...attached, dispatcher: waits ? dispatcher : undefined })
}

function change(demo: Demo, { body, userID }: Call): DemoTask {
  const [options, basic] = [body.record('editOptions'), body.record('basicData')]
  const before = requestedTask(demo, options, userID, 'edit')
  // The creater stays the same unless the edit asks for a change, and then it is the editing
  // member if no other is named.
  const read = readContent(
    body,
    options.flag('becomeCreater') ? options.number('newCreaterID', userID) : before.createrID,
  )
  check(demo, withDefaults(read))

  // Publishing now can only move createTime back: with 600 as the present, a planned 1000 becomes
  // 600, while a past 400 stays. A templateID of 0 falls back to the one the task had.
  const content = {
    ...read,
    ...attach(demo, basic.text('ticket', ''), before),
    ...(basic.text('publishTime', '') === 'now' && { createTime: Math.min(before.createTime, now()) }),
    passed: {
      ...read.passed,
      templateID: [read.passed.templateID, before.passed.templateID].find(Boolean),
      // Escalations begin anew, unless the edit asks to leave them alone.
      escalationTime: body.flag('ignoreEscalationData') ? before.passed.escalationTime : now(),
    },
  }
  // Either repeat will do, so an edit that takes the repeat away still reaches the following
  // occurrences. In all other cases just this occurrence changes.
  const isSeries =
    options.text('editMode') === 'future' && hasDays(read) && Boolean(read.repeat ?? before.repeat)
  const task = (isSeries ? rewriteFollowing : rewriteOne)(demo, before, content)
  // Goes to the returned task, since rewriting a series puts a new object in the place of before.
  task.updateHistory.push({ userID, createTime: now() })
  if (task.isInDispatch && rolesOn(demo, task, userID).isDispatcher)
    carryOut(demo, task, { action: 'dispatchWithChanges', actorID: userID })
  return task
}

export function editRoutes(api: Api): void {
  const { demo } = api

  extendTasks(demo, {
    detail: (task) => embedAttachments(demo, task.attachementPoolID),
    // The files of a result join those of the item.
    onAction: (task, _deed, ticket) => Object.assign(task, attach(demo, ticket, task)),
    answer: (task, viewerID) => ({
      isLocked: isLocked(demo, 'task', task.taskID, viewerID),
      asset: assetsOf(demo).assets.find(({ ID }) => ID === task.assetID),
    }),
  })
  registerPoolFinder(demo, (target) => {
    const task = findTask(demo, { taskID: target.number('taskID', 0), dayID: target.number('dayID', 0) })
    // The first request for a task without a pool creates one and stores it on the task, so later
    // requests get the same pool.
    return task && (task.attachementPoolID ??= createPool(demo))
  })

  function serve(endpoint: string, kinds: string[]): void {
    api.post(endpoint, (call) => {
      const { body, userID } = call
      const options = body.record('editOptions')
      // Templates are served by the endpoint of their kind: REPAIR_TEMPLATE counts as REPAIR.
      if (!kinds.includes(options.text('type').replace(/_TEMPLATE$/, ''))) badRequest('type is unknown here')
      const isNew = options.number('taskID') === 0
      const task = (isNew ? create : change)(demo, call)
      // The presence of the key decides. An empty list is passed on too, while a missing key
      // leaves the stored values untouched.
      if ('customFieldsValues' in body.raw)
        storeCustomValues(demo, task.eventID, body.records('customFieldsValues'))
      // Despite its name the option governs edits as well, and silent overrules it.
      if (options.flag('sendCreateNotification') && !body.flag('silent')) {
        const [actionType, text] = isNew ? ['create', 'created this'] : ['edit', 'edited this']
        announce(demo, task, { actorID: userID, actionType, text })
      }
      return { success: true, event: toEvent(demo, task, userID) }
    })
  }

  serve('tasks2/edit', [...TASK_KINDS, 'REPAIR', 'GUEST'])
  serve('tmTool1/edit', ['TOOL1'])
}
