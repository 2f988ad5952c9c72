/*
 * Has a member change a note and, if the save is not confirmed, put the former words back and save
 * again. The value read before the change serves both as what is restored and as what the claim
 * expects then.
 */
import { USER } from '../../demo-server/hotel/ids'
import { watchListsOf } from '../../demo-server/watchList/seed'
import { button, field, topDialog } from '../support/locators'
import { act } from './acting'
import { inSheet } from './results'
import type { Job } from './works'

/** Changes the note of a memorized entry, and thinks better of it if nobody says that it is saved. */
export async function takeBack({ member, demo }: Job): Promise<void> {
  const { page } = member
  const note = member.write('Ask')
  note.knowledge = 'it is not there'
  const { words } = note.versions[0]

  await member.open('/memorized')
  const options = button(page.getByRole('main'), 'Options').first()
  await member.see(options)
  await options.tap()
  await button(topDialog(page), 'Edit').tap()
  await member.see(field(page, 'Note'))
  const before = await field(page, 'Note').inputValue()
  await field(page, 'Note').fill(words)
  const save = inSheet(member, 'Memorize options', 'Save')
  await save.tap()
  const isSaved = await member.hears(save, async () => !(await save.isVisible()))
  if (!isSaved) {
    member.log('  takes it back')
    // Settles the doubt: whichever words the first save has left on the server, the second one
    // writes the former ones over them.
    await field(page, 'Note').fill(before)
    await act(member, () => save)
  }
  const present = isSaved ? words : before
  const notes = () => watchListsOf(demo, USER[member.login]).watchList.map(({ notes = '' }) => notes)
  member.claims = member.claims.filter(({ told }) => !told.startsWith('their note'))
  member.claims.push({
    told: `their note is "${present}"${isSaved ? '' : `, and no longer "${words}"`}`,
    // When saved, both halves ask for the new words. Otherwise the former note has to be there and
    // the new one must be absent.
    isTrue: () => notes().includes(present) && notes().includes(words) === isSaved,
  })
}
