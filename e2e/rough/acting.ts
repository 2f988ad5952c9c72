import type { Locator } from '@playwright/test'
import { newAsset } from '../../demo-server/assets/model'
import { assetsOf } from '../../demo-server/assets/seed'
import { answersOf, storeChecklist } from '../../demo-server/checklists/store'
import { samples } from '../../demo-server/checklists/samples'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { stockOf } from '../../demo-server/housekeeping/minibarRoutes'
import { postsOf } from '../../demo-server/posts/store'
import { roomID } from '../../demo-server/reference/locations'
import { REPAIR_TYPE } from '../../demo-server/reference/typeTrees'
import { addTask, findTask } from '../../demo-server/tasks/store'
import { audience, DEFAULT_OPTIONS } from '../../demo-server/tasks/task'
import { stateOf } from '../../demo-server/tasks/states'
import { button, statusStep, topDialog } from '../support/locators'
import { addressIn, minibar } from '../support/screens'
import { inDialog } from '../support/works'
import type { Member, Note } from './member'
import type { Job } from './works'

/** So long it may be until the app looks a second time. */
const LOOKING_MS = 6000

const TAP_MS = 5000
const LONGEST_MS = 180_000

/** Taps until the app shows that it is done: the button has given way to the next. */
export async function act(member: Member, control: () => Locator): Promise<void> {
  await control().waitFor()
  const end = Date.now() + LONGEST_MS
  do {
    if (Date.now() > end) throw new Error(`${member.login} taps in vain`)
    // The tap before may have worked after all, so that the button goes while it is waited for.
    await control()
      .tap({ timeout: TAP_MS })
      .catch(() => undefined)
  } while (!(await member.hears(control(), async () => !(await control().isVisible()))))
}

/** A repair order that is for this member alone. */
export function addRepair(
  { member, demo }: Pick<Job, 'member' | 'demo'>,
  note: Note,
  options: Partial<typeof DEFAULT_OPTIONS>,
  checklistID?: number,
) {
  const userID = USER[member.login]
  return addTask(demo, {
    zubID: ZUB.city,
    type: 'REPAIR',
    title: note.versions[0].words,
    createrID: userID,
    categoryID: REPAIR_TYPE.drippingTap,
    locationID: roomID(ZUB.city, 204),
    realRecipients: audience([userID]),
    options: { ...DEFAULT_OPTIONS, ...options },
    checklistID,
  })
}

/** Accepts, works through and completes a repair order that is for this member alone, or deletes it. */
export async function workOff({ member, demo, random }: Job): Promise<void> {
  const note = member.write('Leak in the hall')
  const checklist = storeChecklist(demo, {
    title: '',
    mode: 'alone',
    fixedOrder: false,
    flags: [],
    ...samples.repair,
  })
  const order = addRepair({ member, demo }, note, { needsAcception: true }, checklist.ID)
  note.knowledge = 'it is there'
  note.address = `/repair/detail/${order.taskID}/${order.dayID}`
  const claim = (told: string, isTrue: () => boolean) =>
    member.claims.push({ told: `"${note.versions[0].words}" ${told}`, isTrue })

  const quest = (name: string) => member.page.getByRole('checkbox', { name })
  const isAnswered = (position: number, response = '') =>
    answersOf(demo, checklist, order).some(
      (answer) =>
        answer.questID === checklist.quests[position]?.ID &&
        answer.state === 'done' &&
        answer.response === response,
    )

  await member.open(note.address)
  const accept = () => statusStep(member.page, 'Accept')
  await accept().waitFor()
  if (random.chance(0.4)) {
    await accept().tap()
    await member.open('/home')
    await member.open(note.address)
    await member.rest()
  }
  // It may not have arrived after all.
  if (await accept().isVisible()) await act(member, accept)
  claim('was accepted', () => stateOf(order) !== 'pending')

  /** Sends an answer again for as long as its point says that it could not be saved. */
  async function give(answer: () => Promise<unknown>): Promise<void> {
    await answer()
    await member.rest()
    const again = button(member.page, 'Retry sending').first()
    while (await again.isVisible()) {
      // It goes once the answer has arrived.
      await again.tap({ timeout: 1000 }).catch(() => undefined)
      await member.rest()
    }
  }
  await give(() => quest('Shut off the water').tap())
  await give(async () => {
    await member.page.getByRole('textbox', { name: 'Replace the worn part' }).fill(note.mark)
    await member.page.keyboard.press('Enter')
  })
  if (random.chance(0.3)) await member.restartApp()
  if (random.chance(0.3)) await member.open('/home')
  await member.open(note.address)
  claim('has its first point ticked', () => isAnswered(0))
  claim('has the answer of its second point', () => isAnswered(1, note.mark))

  if (random.chance(0.3)) {
    const { page, line } = member
    const isGone = () => !page.url().includes('/detail/')
    while (!isGone()) {
      // The app may find out just now that it has been done, and lead on.
      const choose = async () => {
        await button(page.getByRole('banner'), 'Options').tap({ timeout: TAP_MS })
        await button(topDialog(page), 'Delete').tap({ timeout: TAP_MS })
      }
      const isAsked = await choose()
        .then(() => true)
        .catch(() => false)
      if (!isAsked) continue
      await act(member, () => inDialog(page, 'Delete'))
      // After a lost answer the app looks by itself whether it has been done.
      await member.until(() => Promise.resolve(isGone() || line.restMs > LOOKING_MS))
    }
    note.knowledge = 'it is not there'
    note.address = undefined
    member.claims.splice(-3)
    return
  }
  member.toDo.push(async () => {
    await member.open('/home')
    await member.open(note.address ?? '')
    await act(member, () => statusStep(member.page, 'Complete'))
    claim('was completed', () => stateOf(findTask(demo, order) ?? order) === 'done')
  })
}

/** Puts a post of their own into the archive. */
export async function archivePost({ member, demo }: Job): Promise<void> {
  const note = member.notes.find(({ address }) => /^\/(news|handovers)\/detail/.test(address ?? ''))
  if (!note?.address) return
  const ID = Number(note.address.split('/').at(-1))
  const archive = () => button(member.page, 'Archive')
  await member.open(note.address)
  await archive().or(button(member.page, 'Unarchive')).first().waitFor()
  if (await archive().isVisible()) await act(member, archive)
  member.claims.push({
    told: `"${note.versions[0].words}" was archived`,
    isTrue: () =>
      postsOf(demo).some((post) => post.ID === ID && post.archiverIDs.includes(USER[member.login])),
  })
}

/** Notes what a meter of their own shows. */
export async function readMeter({ member, demo, random }: Job): Promise<void> {
  const note = member.write('Meter')
  const state = assetsOf(demo)
  const meter = newAsset({
    ID: ++state.lastID,
    zubID: ZUB.city,
    name: note.versions[0].words,
    createrID: USER[member.login],
    assetTypeID: state.assets.find(({ ID }) => ID === 111)?.assetTypeID ?? 0,
    counterType: 'water',
    counterTypeUnitID: 1,
    counterUnit: 'm³',
    counterValue: 1000,
    counterFactor: random.pick([1, 10]),
    decimalCount: 1,
    disableShrinkingValues: 1,
  })
  state.assets.push(meter)
  note.knowledge = 'it is there'

  await member.open(`/asset/add/measurement/${meter.ID}`)
  await member.page.getByLabel(/^Value/).fill('1100')
  // A reading is known by its value.
  member.current = (1100 * (meter.counterFactor ?? 1)).toLocaleString('en')
  await act(member, () => button(member.page, 'Save'))
  member.claims.push({
    told: `"${note.versions[0].words}" has one reading`,
    isTrue: () =>
      state.measurements
        .get(meter.ID)
        ?.map(({ value }) => value)
        .join() === String(1100 * (meter.counterFactor ?? 1)),
  })
}

const ROOMS = { manager: '204', dispatcher: '209', supervisor: '102' }

/** Counts what is missing from a minibar, and corrects it. */
export async function countMinibar({ member, demo, random }: Job): Promise<void> {
  const address = addressIn(demo, minibar(ROOMS[member.login]))
  const unitID = Number(address.split('/')[3])
  const beers = Math.floor(random.next() * 8) + 1
  const field = () => member.page.getByRole('textbox', { name: 'Beer' })
  await member.open(address)
  const edit = button(member.page, 'Edit consumption')
  await field().or(edit).first().waitFor()
  if (await edit.isVisible()) {
    await edit.tap()
    await inDialog(member.page, 'Edit consumption').tap()
  }
  await field().fill(String(beers))
  const submit = () => button(member.page, 'Submit consumption')
  do {
    // What was booked without an answer shows as such a little later, and the button goes.
    const tap = submit().tap({ timeout: TAP_MS })
    if (await tap.then(() => true).catch(() => false)) await inDialog(member.page, 'Continue').tap()
  } while (!(await member.hears(submit(), async () => !(await submit().isVisible()))))
  const told = `room ${ROOMS[member.login]} has had ${beers} beers`
  member.claims = member.claims.filter((claim) => !claim.told.startsWith('room'))
  member.claims.push({
    told,
    isTrue: () =>
      stockOf(demo).bookings.some(
        ({ minibarID, articleID, articleCount }) =>
          Math.floor(minibarID / 10) === unitID && articleID === 3 && articleCount === beers,
      ),
  })
}
