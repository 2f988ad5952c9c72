import type { Locator, Page } from '@playwright/test'

export const GAP_MS = 100

/** As a hasty thumb does, whatever lies there by the second tap. From within the page, since a busy machine would hold up the second one. */
export async function tapTwice(page: Page, target: Locator, pause = GAP_MS): Promise<void> {
  await target.tap({ trial: true })
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
  await page.evaluate(
    async ({ clientX, clientY, pause }) => {
      const tap = () =>
        document
          .elementFromPoint(clientX, clientY)
          ?.dispatchEvent(
            new MouseEvent('click', { detail: 1, clientX, clientY, bubbles: true, cancelable: true }),
          )
      tap()
      await new Promise((resolve) => setTimeout(resolve, pause))
      tap()
    },
    { clientX: x + width / 2, clientY: y + height / 2, pause },
  )
}
