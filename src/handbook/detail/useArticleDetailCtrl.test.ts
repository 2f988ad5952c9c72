/*
 * Checks that nobody approves or declines an article in a state they have not read. The article is
 * loaded as pending, then the server's answer is exchanged behind the screen's back, and both
 * actions have to notice this when they read it again. The two cases differ in what follows: a
 * changed text can be decided on after the message, a decision already taken cannot.
 */
import { mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { freshApp } from '@/core/session/testing/freshApp'
// Compiled here, so that it does not count against the first test's time.
import './useArticleDetailCtrl'

const version = (text: string, approval: string) => ({ ID: 1, version: 1, title: 'Alarm', text, approval })
const answerWith = (curentVersion: object) => ({
  article: { ID: 7, zubID: 5, categoryID: 50, curentVersion },
  currentUserRights: { approve: 1 },
})

/** An article that the member is to decide on, of which the server has another state by then. */
async function openArticle(now: object) {
  const server: Record<string, unknown> = {
    'article.json/7': answerWith(version('Run', 'pending')),
    'article/approveArticle': { success: true },
  }
  const app = await freshApp(server)
  await app.logIn()
  const { useArticleDetailCtrl } = await import('./useArticleDetailCtrl')
  const { dialogs } = await import('@/ui/dialogs/dialogs')
  const { errorHandler } = await import('@/core/errors/errorHandler')
  const screen = mount(
    defineComponent({
      // The controller needs a component's setup around it, so a component that renders nothing
      // hosts it.
      setup: () => ({
        ctrl: useArticleDetailCtrl({ ID: 7, isHelpZub: '', showVersions: false }, vi.fn()),
      }),
      render: () => null,
    }),
  )
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  const shown = await vi.waitUntil(() => ctrl.article)
  // Replaced only after the first answer has arrived, so the screen still shows the old state.
  server['article.json/7'] = answerWith(now)
  return {
    ...app,
    ctrl,
    shown,
    open: vi.spyOn(dialogs, 'open'),
    tell: vi.spyOn(errorHandler, 'errorMessage'),
  }
}

const changed = 'This has just been changed. Please read it again.'
const decided = 'This action failed. Maybe someone already did it.'

test.each([
  ['a colleague has decided', version('Run', ''), decided],
  ['its author has changed the text', version('Walk', 'pending'), changed],
])('once %s, an article is neither approved nor declined unread', async (_, now, told) => {
  const { ctrl, shown, open, tell, requestsTo } = await openArticle(now)
  await ctrl.approve.run(shown)
  // Exactly one message is expected, and no approval may have been sent.
  expect(tell.mock.calls).toMatchObject([[{ message: told }, {}]])
  expect(requestsTo('article/approveArticle')).toEqual([])

  // Not awaited, because the run stays open until the sheet is answered.
  void ctrl.decline.run(shown)
  const props = open.mock.lastCall?.[1] as { catchUp: () => Promise<void> }
  await expect(props.catchUp()).rejects.toThrow(told)
  // Whoever has been told of the new text can go on.
  const next = expect(props.catchUp())
  // The first attempt has put the new text on show, so the second compares like with like. An
  // article that no longer waits for approval fails every time.
  await (told === changed ? next.resolves.toBeUndefined() : next.rejects.toThrow(told))
})
