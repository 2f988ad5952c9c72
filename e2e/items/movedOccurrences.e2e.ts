/*
 * Checks that an edit begun on one occurrence is saved to that same occurrence after the server
 * has moved it by a day. Every title is tried with the page left open and with the app ended in
 * between, where a new page offers the unfinished edit again.
 */
import type { Page } from '@playwright/test'
import { DAY } from '../../demo-server/clock'
import { rewriteOne } from '../../demo-server/tasks/edit/rewrite'
import { endApp, offer } from '../support/endApp'
import { button } from '../support/locators'
import { save, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const times = (page: Page) => page.getByRole('textbox', { name: 'Time', exact: true })

/**
 * Hands back the new page, on which the caller has to go on. The title in its field shows that the
 * typed words came through the end of the app.
 */
async function goOnAfterEnd(page: Page): Promise<Page> {
  const next = await endApp(page)
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('In better words')
  return next
}

for (const [title, address] of [
  ['Prepare the suite for Mrs Lindqvist', '/tasks/edit'],
  ['Fire safety training', '/calendar/edit'],
  ['Read the water and power meters', '/tasks/edit'],
  ['Morning briefing', '/calendar/edit'],
] as const) {
  for (const hasEnded of [false, true]) {
    const since = hasEnded ? 'while the phone had ended the app' : 'meanwhile'
    test(`${title}: an edit is saved where a colleague has moved it ${since}`, async ({ page, server }) => {
      const series = stored(server, title)
      // A day after which the series has none.
      const task = series.find(({ dayID }) => !series.some((other) => other.dayID === dayID + 1))
      if (!task) throw new Error(`Nothing is called "${title}"`)
      const { taskID, dayID, deadline } = task
      await logIn(page, 'manager', `${address}/${taskID}/${dayID}/onlyMe`)
      await titleField(page).fill('In better words')
      const isAppointment = address === '/calendar/edit'
      // The deadline expected below is the same for all titles, so the new time of an appointment
      // must not show in it.
      if (isAppointment) {
        await times(page).last().fill('23:30')
        await times(page).last().blur()
      }
      rewriteOne(server.demo, task, { ...task, deadline: deadline + DAY })

      await save(hasEnded ? await goOnAfterEnd(page) : page)
      // An array has to match in length too, so exactly one task may bear the new title, with both
      // the edit and the colleague's move.
      expect(stored(server, 'In better words')).toMatchObject([
        { taskID, dayID: dayID + 1, deadline: deadline + DAY },
      ])
      expect(stored(server, title)).toHaveLength(series.length - 1)
    })
  }
}
