/*
 * Finds seeded chats in the demo's state and works the chat screen as a member would. Tests look a
 * chat up by name, open it by its ID, and then write or act on a message by its text.
 */
import type { Page } from '@playwright/test'
import type { DemoChat } from '../../demo-server/chat/model'
import { chatsOf } from '../../demo-server/chat/store'
import type { Demo } from '../../demo-server/state'
import { tapEntry } from './dialogs'
import { button } from './locators'
import { expect } from './test'

/** The seeded group of that name. */
export function chatNamed(demo: Demo, name: string): DemoChat {
  // If two chats share the name, the first one in the store is taken.
  const chat = [...chatsOf(demo).values()].find((one) => one.name === name)
  if (!chat) throw new Error(`The demo has no chat "${name}"`)
  return chat
}

export const messageField = (page: Page) => page.getByRole('textbox', { name: 'Message', exact: true })
export const messages = (page: Page) => page.getByRole('log').getByRole('article')
/**
 * A string matches any part of the message, whatever its case.
 */
export const message = (page: Page, text: string | RegExp) => messages(page).filter({ hasText: text })

export async function openChat(page: Page, { ID }: DemoChat): Promise<void> {
  await page.goto(`/#!/chat/${ID}`)
  // This waits for a message, so the chat must have one.
  await expect(messages(page).last()).toBeVisible()
}

export async function write(page: Page, text: string): Promise<void> {
  await messageField(page).fill(text)
  await button(page, 'Send').tap()
}

export async function choose(page: Page, text: string | RegExp, action: string): Promise<void> {
  const options = button(message(page, text), 'Message options')
  // It shows once the message has the focus.
  await options.focus()
  await options.tap()
  await tapEntry(page, action)
}
