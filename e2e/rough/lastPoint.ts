/*
 * Covers the case that the last answer and the completion of a repair order follow each other
 * without a pause. It sets up an order with a single point, answers it, taps on until the order is
 * completed, and leaves claims about the server's state to be checked later.
 */
import { answersOf, storeChecklist } from '../../demo-server/checklists/store'
import { stateOf } from '../../demo-server/tasks/states'
import { findTask } from '../../demo-server/tasks/store'
import { statusStep } from '../support/locators'
import { act, addRepair } from './acting'
import type { Job } from './works'

/** Answers the last point of a repair order that is for this member alone, and completes it with the next tap. */
export async function completeAtOnce({ member, demo, random }: Job): Promise<void> {
  const note = member.write('Door sticks')
  const checklist = storeChecklist(demo, {
    title: '',
    mode: 'alone',
    fixedOrder: false,
    flags: [],
    quests: [{ questType: 'quest', quest: 'Oil the hinges', response: 'optional', meta: {} }],
  })
  // With the default options and no `needsAcception`, unlike in `workOff`, the test goes straight
  // to the point.
  const order = addRepair({ member, demo }, note, {}, checklist.ID)
  note.knowledge = 'it is there'

  await member.open(`/repair/detail/${order.taskID}/${order.dayID}`)
  const { page } = member
  const field = page.getByRole('textbox', { name: 'Oil the hinges' })
  await member.see(field)
  const isTyped = random.chance(0.5)
  // No Enter follows, so the tap on "Complete" has to bring the typed answer along.
  if (isTyped) await field.fill(note.mark)
  else await page.getByRole('checkbox', { name: 'Oil the hinges' }).tap()
  // Reset right before the taps, so that only what is heard during them counts.
  member.hasHeardOfOthers = false
  await act(member, () => statusStep(page, 'Complete'))

  // Copied now, since the claims run later and the member's flag may have changed by then.
  const hasHeardOfOthers = member.hasHeardOfOthers
  const told = `"${note.versions[0].words}" was`
  member.claims.push(
    { told: `${told} completed by nobody else`, isTrue: () => !hasHeardOfOthers },
    { told: `${told} completed`, isTrue: () => stateOf(findTask(demo, order) ?? order) === 'done' },
    {
      told: `${told} answered before that`,
      isTrue: () =>
        answersOf(demo, checklist, order).some(
          ({ state, response }) => state === 'done' && response === (isTyped ? note.mark : ''),
        ),
    },
  )
}
