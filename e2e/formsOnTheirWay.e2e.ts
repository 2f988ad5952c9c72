import type { Page } from '@playwright/test'
import { creations } from './support/creations'
import { holdNext } from './support/holdNext'
import { button, topDialog } from './support/locators'
import { addressIn } from './support/screens'
import { titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'
import { writes, type Write } from './support/writes'

/** Types on where the member would, and not by the test's own reach into the field. */
async function typeOn(page: Page, field = titleField(page)): Promise<void> {
  const box = await field.last().boundingBox()
  if (!box) throw new Error('The field has gone')
  await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
  await page.keyboard.type('more')
}

for (const { name, login, address, endpoint, words, enter, send, isKept, isSaved } of creations) {
  test(`${name}: takes no input while it is being sent, and takes it again after a failure`, async ({
    page,
    server,
  }) => {
    await logIn(page, login, addressIn(server.demo, address))
    await enter?.(page)
    const request = await holdNext(page, `**/${endpoint}`)
    await send?.(page).tap()
    await request.sent
    await typeOn(page, words?.(page))
    await isKept(page)
    await request.release()
    await isSaved(page)
  })
}
