import type { FileChooser, Locator, Page } from '@playwright/test'
import { drawPicture } from '../../demo-server/files/pictures'
import { filesOf } from '../../demo-server/files/store'
import { memberOf } from '../../demo-server/hotel/hotel'
import { USER } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import { poolsOf } from '../../demo-server/uploads/pools'
import { button } from '../support/locators'
import type { Login, Member, Note, Version } from './member'

/** The name of the file that is the member's picture. */
export function pictureOf(demo: Demo, login: Login): string | undefined {
  const { image = '' } = memberOf(demo, USER[login]).record
  return filesOf(demo).get(Number(/\d+/.exec(image)?.[0]))?.record.title
}

/** Whether the server has the photo with an entry, or as its member's picture. */
export function isStored(demo: Demo, login: Login, name: string): boolean {
  const attached = [...poolsOf(demo).values()].flatMap(({ attachments }) => attachments)
  return attached.some(({ title }) => title === name) || pictureOf(demo, login) === name
}

/** A tap can miss the button while the form is just moving, or a question has come above it. It is then made again. */
async function choosePhoto(member: Member, place: Page | Locator, tries = 3): Promise<FileChooser> {
  const photos = button(place, /^Photos$/i)
  // A conversation has it in a sheet, which may have closed again.
  const menu = button(place, 'Add attachment')
  await photos.or(menu).first().waitFor()
  if (!(await photos.isVisible())) await menu.tap()
  const chooser = member.page.waitForEvent('filechooser', { timeout: 5000 }).catch(() => undefined)
  await photos.tap({ timeout: 5000 }).catch(() => undefined)
  const chosen = await chooser
  if (chosen) return chosen
  if (tries === 1) throw new Error(`${member.login} asks for a photo in vain`)
  await member.answerQuestion()
  return choosePhoto(member, place, tries - 1)
}

/** Adds a photo in the form that stands in `place`. */
export async function attach(
  member: Member,
  note: Note,
  { files }: Version = note.versions[0],
  place: Page | Locator = member.page,
): Promise<void> {
  const name = `${note.mark}-${++note.photos}.svg`
  const chooser = await choosePhoto(member, place)
  await chooser.setFiles({
    name,
    mimeType: 'image/svg+xml',
    buffer: Buffer.from(drawPicture('room', name)),
  })
  files.push(name)
}
