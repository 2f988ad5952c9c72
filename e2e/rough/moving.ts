import { DAY, now } from '../../demo-server/clock'
import { USER } from '../../demo-server/hotel/ids'
import { announce } from '../../demo-server/tasks/announce'
import { rewriteOne } from '../../demo-server/tasks/edit/rewrite'
import { hasDays, tasksOf } from '../../demo-server/tasks/store'
import type { Job } from './works'

/** What the members have made has a mark, and these two they comment on. */
const IN_USE = /\b[ABC]\d+\b|Television has no signal|Tap drips/

/** Reception moves all that the members may have open to another day, and mostly tells them. */
export function postponeAll({ member, demo, random }: Job): Promise<void> {
  const used = tasksOf(demo).filter((task) => hasDays(task) && !task.repeat && IN_USE.test(task.title))
  for (const task of used) {
    rewriteOne(demo, task, { ...task, deadline: (task.deadline || now()) + DAY })
    task.updateHistory.push({ userID: USER.reception, createTime: now() })
    if (random.chance(0.7))
      announce(demo, task, { actorID: USER.reception, actionType: 'edit', text: 'edited this' })
  }
  member.log(`  (${used.length} entries are on another day)`)
  return Promise.resolve()
}
