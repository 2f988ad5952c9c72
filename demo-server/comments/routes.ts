/*
 * Joins comments to two areas, tasks and housekeeping. The seeds are written first, then the task
 * detail gains its comment pool, and then each area gives serveComments a callback. That callback
 * turns a request into the item's key, its wire form and what the caller may do.
 */
import type { Api } from '../api'
import { mayOnWork, mayRead, workOf } from '../housekeeping/state'
import { toDemoItem as workToItem } from '../housekeeping/toWire'
import { refuse } from '../refusals'
import { concernedBy, rightsOn } from '../tasks/access'
import { toDemoItem as taskToItem } from '../tasks/announce'
import { extendTasks } from '../tasks/plugins'
import { requestedTask } from '../tasks/requested'
import { seedComments } from './seed'
import { serveComments } from './serveComments'
import { embedComments } from './store'

/** Comments on tasks and works. Comes after the tasks, whose seed it writes on. */
export function commentRoutes(api: Api): void {
  const { demo } = api
  seedComments(demo)

  extendTasks(demo, {
    detail: (task, viewerID) => ({ commentPool: embedComments(demo, `task:${task.eventID}`, viewerID) }),
  })

  serveComments(api, 'tasks2', ({ body, userID }) => {
    const task = requestedTask(demo, body, userID, 'comment')
    return {
      key: `task:${task.eventID}`,
      item: taskToItem(demo, task),
      concernedIDs: concernedBy(demo, task),
      mayClose: rightsOn(demo, task, userID).close,
      onMention: (userIDs) => {
        // With ignorerIDs [3, 5] and a mention of 5, [3] remains. This runs before the
        // notifications go out, but after concernedIDs was worked out.
        task.ignorerIDs = task.ignorerIDs.filter((ID) => !userIDs.includes(ID))
      },
    }
  })

  serveComments(api, 'housekeeping', ({ body, userID }) => {
    const work = workOf(demo, body.number('subjectID'))
    // The refusal speaks of a missing work, not of a missing right.
    if (!mayRead(demo, userID, work)) refuse('work not found')
    return {
      key: `work:${work.ID}`,
      item: workToItem(demo, work),
      concernedIDs: [work.userID, ...work.observerIDs],
      mayClose: mayOnWork(demo, userID, work, 'manage'),
    }
  })
}
