import type { Page } from '@playwright/test'

/** Gives all that the server has answered since, in one piece. */
export async function recordAnswers(page: Page): Promise<() => string> {
  let answers = ''
  // The browser forgets an answer's text once the page has moved on, so it is read on the way there.
  await page.route('**', async (route) => {
    const isRead =
      route.request().resourceType() === 'fetch' && !route.request().url().includes('/socket.io/')
    if (!isRead) return route.fallback()
    const response = await route.fetch()
    const text = await response.text()
    answers += text
    await route.fulfill({ response })
  })
  return () => answers
}

/** The texts on the screen, line by line. */
export const linesOn = (page: Page): Promise<string[]> =>
  page.evaluate(() => document.body.innerText.split('\n').map((line) => line.trim()))
