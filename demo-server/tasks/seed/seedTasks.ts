/*
 * Fills a new demo with items: sketches become stored tasks, and their deeds are then played
 * through the workflow as if members had acted in the past. add() must create the task first,
 * since the deeds, custom values and checklist answers all hang on the stored object or its IDs.
 */
import { seedAnswers, seedChecklist } from '../../checklists/seed'
import { now } from '../../clock'
import { addPicture } from '../../files/store'
import { ZUB } from '../../hotel/ids'
import type { Demo } from '../../state'
import { dataTypesOf } from '../../types/dataTypes'
import { createPool } from '../../uploads/pools'
import { addTask } from '../store'
import { DEFAULT_OPTIONS } from '../task'
import { perform } from '../workflow'
import { bulk } from './bulk'
import { complaints, guestRequests } from './guests'
import { repairs } from './repairs'
import type { Sketch } from './sketch'
import { inspections, tasks, todos, walks } from './tasks'

function add(
  demo: Demo,
  type: string,
  { deeds = [], parking, options, checklist, photos, customValues, ...content }: Sketch,
): void {
  const task = addTask(demo, {
    zubID: ZUB.city,
    type,
    ...content,
    checklistID: checklist && seedChecklist(demo, checklist),
    attachementPoolID:
      photos &&
      createPool(
        demo,
        photos.map((photo) => addPicture(demo, ...photo)),
      ),
    options: { ...DEFAULT_OPTIONS, ...options },
  })
  // The extra 1 leaves a gap after the last deed, so that it lies before now: one deed on an item
  // 120 hours old happens 60 hours ago.
  const pause = Math.floor((now() - task.createTime) / (deeds.length + 1))
  deeds.forEach(([action, actorID, result], index) => {
    perform(task, { action, actorID, userID: actorID, result, time: task.createTime + (index + 1) * pause })
  })
  task.parking = parking
  // Values are kept by eventID, which exists only once addTask has run.
  if (customValues) dataTypesOf(demo).values.set(task.eventID, customValues)
  // Runs after the deeds, because the answers take their author and time from the change to
  // 'done'.
  for (const { stateString, userID, createTime: time } of task.history)
    if (task.checklistID && stateString === 'done')
      seedAnswers(demo, task.checklistID, task, { userID, time })
}

/** The hand-written items come first, so their IDs do not depend on how many more are asked for. */
export function seedTasks(demo: Demo): void {
  const byKind = {
    REPAIR: repairs,
    GUEST: guestRequests,
    TOOL1: complaints,
    TODO: todos,
    TASK: tasks,
    WALK: walks,
    INSPECTION: inspections,
  }
  for (const [type, sketches] of Object.entries(byKind)) {
    for (const sketch of sketches()) add(demo, type, sketch)
  }
  for (const sketch of bulk(demo.options.items)) add(demo, 'TASK', sketch)
}
