/*
 * Describes, as data, how a member changes something in the app: who logs in, at which address,
 * what is entered, which control sends it, which endpoint receives it, and how the page looks when
 * the change is kept or saved. The small finders and builders above the array make the parts that
 * entries share. An entry's functions take a page and do nothing until a test calls them, whereas
 * the helpers that make addresses run while the array is built. In use, `enter` comes before
 * `send`, and `confirm` answers the question that `send` raises. `isKept` then fits a write that
 * failed and `isSaved` one that got through.
 */
import type { Locator, Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { chatSocketOf } from '../../demo-server/socket/chatSocket'
import type { Demo } from '../../demo-server/state'
import { PICTURE } from './account'
import { choose, message, messageField } from './chat'
import { chooseOption, tapEntry } from './dialogs'
import { button, commentForm, field, screenRows, statusStep, topDialog } from './locators'
import { article, chatPage, item, minibar, post, work, type Screen } from './screens'
import { pick } from './taskForm'
import { expect } from './test'
import { action, inDialog, openWork } from './works'

/**
 * Flags are typed `true` and optional, so an entry either sets one or leaves it out; `false` does
 * not compile. A new entry needs the three picked fields, `endpoint`, `isKept` and `isSaved`, and
 * adds the rest only where it applies.
 */
export interface Write extends Pick<Screen, 'name' | 'login' | 'address'> {
  endpoint: string
  /** Waits for what would have the app try again by itself. */
  settle?: (demo: Demo) => Promise<unknown>
  /** Types, counts or chooses what must not get lost. */
  enter?: (page: Page) => Promise<unknown>
  /** The control that sends it. None where entering does. */
  send?: (page: Page) => Locator
  /** The control that tries again, where that is another one. */
  again?: (page: Page) => Locator
  /** A form of its own, which says after a lost answer that it may have been saved. */
  isForm?: true
  /** One that no list shows, so that the member has to look whether it has been done. */
  isUnlisted?: true
  /** It stands in a sheet. What it changes is on show on the page below. */
  isSheet?: true
  /** An item's action, of which the app finds out whether it has been done. */
  isAction?: true
  /** Another step takes the place of `send` once the answer is there. */
  hasNextStep?: true
  /** The answer to the question that `send` raises. */
  confirm?: (page: Page) => Locator
  /** How a failure is told, where not by the error dialog. */
  told?: RegExp
  /** A failure is told by the phone's own alert. */
  alerts?: true
  /** How it shows that it is not saved yet, where the result shows at once. */
  isUnderWay?: (page: Page) => Promise<unknown>
  /** The field that has the focus again after a failure. */
  keepsFocus?: (page: Page) => Locator
  /** Stands for all writes that are saved in the same way. */
  isTypical?: true
  /** The words by which it is known again, and the field that they are in, if not "Title". */
  title?: string
  words?: (page: Page) => Locator
  /** It shows in the list above its field, where the member stays. */
  isInThread?: true
  /** Saved in the same way as another one, so that only `endings.e2e.ts` takes it where it differs. */
  isLikeAnother?: true
  /**
   * Must hold while the write has not got through. For typed input that means the words are still
   * there; for an action it means the old state or the button is still on show. It rejects if that
   * does not come true in time.
   */
  isKept: (page: Page) => Promise<unknown>
  /**
   * Must hold only once the write is through, so it looks for something that the filled form alone
   * cannot show. Where an entry counts to exactly one, a second copy fails as well as a missing
   * one.
   */
  isSaved: (page: Page) => Promise<unknown>
}

/**
 * A lookup put off until there is a page, since the array is built before any test has one.
 */
type Find = (page: Page) => Locator

/**
 * Gives back a check that can stand directly as `isKept`, `isSaved` or `isUnderWay`. The text
 * matches as a part of a longer one, and `first()` is needed because a visibility check on several
 * matches throws.
 */
const shows = (text: string) => (page: Page) => expect(page.getByText(text).first()).toBeVisible()
/**
 * Only finds the button, despite its name. The caller does the tapping.
 */
const tap = (name: string) => (page: Page) => button(page, name)
/**
 * Exact, because names otherwise match in part: "Title" would also find a field called "Title of
 * the report".
 */
const textbox = (name: string) => (page: Page) => page.getByRole('textbox', { name, exact: true })
/**
 * For a write with a single field: what `enter` fills in is what `isKept` expects, so the two
 * cannot drift apart. Spread it into an entry, which then adds its own `isSaved`. The field is
 * looked up anew at each call, so it may be rendered again in between.
 */
const typed = (find: Find, text: string) => ({
  enter: (page: Page) => find(page).fill(text),
  isKept: (page: Page) => expect(find(page)).toHaveValue(text),
})

/**
 * Takes the first text field of a sheet without needing its label. A question with the role
 * `alertdialog` is not searched, as `getByRole` compares the role exactly.
 */
const inDialogText = (page: Page) => page.getByRole('dialog').getByRole('textbox').first()

/**
 * Looked up afresh at each use, so the row is still found if the list is rendered again or its
 * order changes after the action.
 */
const stainRow = (page: Page) => screenRows(page).filter({ hasText: 'Water stain' })
/**
 * A point of the checklist whose answer is text. The field carries the point's own words as its
 * name.
 */
const questField = textbox('Replace the worn part')

/**
 * Finds list items anywhere on the page, so callers narrow it down by a text or a button name.
 */
const thread = (page: Page) => page.getByRole('listitem')
/**
 * Goes through the comment form, so that other text fields on the same page, such as those of a
 * minibar, are not taken.
 */
const commentField = (page: Page) => commentForm(page).getByRole('textbox')

/** What is written in the field under a thread. `begin` leads there, where that takes a tap. */
const comment = (
  row: Pick<Write, 'name' | 'address' | 'endpoint'> & { title: string; tap: string },
  begin?: (page: Page) => Promise<unknown>,
): Write => ({
  login: 'manager',
  isForm: true,
  isInThread: true,
  told: /Your (comment|message) was not sent/,
  words: commentField,
  ...row,
  // Stands after the spread of `row`, from which `title` also gets into the entry. `begin` has to
  // finish first, because it may be what opens the field; without it the await does nothing.
  // `fill` replaces what the field holds, so an edited comment ends up with the new words alone.
  async enter(page) {
    await begin?.(page)
    await commentField(page).fill(row.title)
  },
  // Searched inside the form, since the same name can stand in the thread: "Reply" both opens the
  // field there and sends from here.
  send: (page) => button(commentForm(page), row.tap),
  // It stands above the field while it is on its way.
  isKept: (page) => expect(commentForm(page)).toContainText(row.title),
  // Exactly one match among the list items. None would mean that the comment is lost, two that
  // trying again has saved it twice.
  isSaved: (page) => expect(thread(page).getByText(row.title)).toHaveCount(1),
})

/** One of each kind of write. */
export const writes: Write[] = [
  {
    name: 'an item',
    isTypical: true,
    login: 'manager',
    address: '/tasks/create/1',
    endpoint: 'tasks2/edit',
    // The recipient is picked before the title is typed, and both are in place before Send is
    // tapped.
    async enter(page) {
      await pick(page, 'Recipients', 'Marek Novak')
      await textbox('Title')(page).fill('Oil the gate')
    },
    send: tap('Send'),
    alerts: true,
    // Reads the current value of the field, which is what the member would send again.
    isKept: (page) => expect(textbox('Title')(page)).toHaveValue('Oil the gate'),
    // Asks for a heading, so the same words still standing in the Title field do not pass for a
    // saved item.
    isSaved: (page) => expect(page.getByRole('heading', { name: 'Oil the gate' })).toBeVisible(),
  },
  {
    name: 'an appointment',
    login: 'manager',
    address: '/calendar/createApp/1?date=28.03.2027',
    endpoint: 'calendar2/edit',
    ...typed(textbox('Title'), 'Tasting for the chef'),
    send: tap('Send'),
    alerts: true,
    // `enter` and `isKept` come from `typed`, so only the sign of success is spelled out here.
    isSaved: (page) => expect(page.getByRole('heading', { name: 'Tasting for the chef' })).toBeVisible(),
  },
  {
    name: 'an answer to an invitation',
    isAction: true,
    login: 'manager',
    address: item('/calendar/detail', 'Fire safety training'),
    endpoint: 'calendar2/doAction',
    send: tap('Accept'),
    hasNextStep: true,
    // Nothing is typed here, so the sign of an unsaved answer is that the step is still on offer.
    isKept: (page) => expect(button(page, 'Accept')).toBeVisible(),
    // Anchored at the start, and left open at the end because a time follows the words.
    isSaved: (page) => expect(page.getByText(/^You have accepted at/)).toBeVisible(),
  },
  {
    name: 'a news post',
    login: 'manager',
    address: '/news/create/1',
    endpoint: 'news/create',
    // Fills in everything the post gets before sending: recipients, title, text and audience. Of
    // these, the title is what both checks below look at.
    async enter(page) {
      await pick(page, 'Recipients', 'Kitchen')
      await textbox('Title')(page).fill('The kitchen has a new oven')
      await textbox('Text')(page).fill('It is hot.')
      await page.getByRole('radio', { name: 'Public' }).check()
    },
    send: tap('Send'),
    hasNextStep: true,
    // The title stands for the whole form. If it is still there, the form has not been cleared or
    // left.
    isKept: (page) => expect(textbox('Title')(page)).toHaveValue('The kitchen has a new oven'),
    isSaved: (page) =>
      expect(page.getByRole('heading', { name: 'The kitchen has a new oven' })).toBeVisible(),
  },
  {
    ...comment({
      name: 'a comment',
      address: item('/repair/detail', 'Television has no signal'),
      endpoint: 'comments/create',
      title: 'The cable is loose',
      tap: 'Comment',
    }),
    isTypical: true,
    keepsFocus: commentField,
  },
  {
    ...comment(
      {
        name: 'a reply',
        address: item('/repair/detail', 'Tap drips'),
        endpoint: 'comments/create',
        title: 'The washer is worn',
        tap: 'Reply',
      },
      (page) => button(thread(page), 'Reply').tap(),
    ),
    isLikeAnother: true,
  },
  {
    ...comment(
      {
        name: 'an edited comment',
        address: item('/tasks/detail', 'Prepare the suite for Mrs Lindqvist'),
        endpoint: 'comments/saveComment',
        title: 'She asked for red tulips',
        tap: 'Save',
      },
      async (page) => {
        // The filter keeps every list item that contains the words, which includes an outer item
        // around a nested one. `first()` settles on one button, as a tap on several matches
        // throws.
        await button(thread(page).filter({ hasText: 'white tulips' }), 'Comment options')
          .first()
          .tap()
        // The entry belongs to the menu that the tap above has opened. After it `comment` fills
        // the field.
        await tapEntry(page, 'Edit')
      },
    ),
    isLikeAnother: true,
  },
  {
    // Beside another form, that of the minibar.
    ...comment({
      name: 'a comment on a cleaning',
      address: work('housekeeping', '204'),
      endpoint: 'comments/create',
      title: 'The curtain is torn',
      tap: 'Comment',
    }),
    isLikeAnother: true,
  },
  {
    ...comment({
      name: 'a message to a guest',
      address: post('/handover/detail', 'Can I park a camper van?', '/chat'),
      endpoint: 'comments/create',
      title: 'The yard is yours',
      tap: 'Send',
    }),
    isLikeAnother: true,
  },
  {
    name: 'an upload',
    isTypical: true,
    login: 'manager',
    address: '/repair/create/1/REPAIR',
    endpoint: 'attachement/add',
    // Choosing the file is already the sending, so this entry has no `send`, only `again` for a
    // file that did not get through.
    async enter(page) {
      // Deliberately not awaited here: the event comes only with the tap below, so an await on
      // this line would block until it times out. Set up after the tap, it could miss the event.
      const chooser = page.waitForEvent('filechooser')
      await button(page, 'Upload file').tap()
      // The inner await gets the chooser, the outer one waits until the file is set.
      await (await chooser).setFiles(PICTURE)
    },
    again: tap('Send me.svg again'),
    told: /Internal Server Error|unexpected error|No Internet Connection/,
    isKept: shows('me.svg'),
    // The crop button is the sign of a finished upload, as the file name alone also shows for one
    // that failed. A count of one rules out a second copy after trying again.
    isSaved: (page) => expect(button(page, 'Crop me.svg')).toHaveCount(1),
  },
  {
    name: 'a checklist answer',
    isTypical: true,
    login: 'technician',
    address: item('/repair/detail', 'Tap drips'),
    endpoint: 'checklists/respond',
    // `fill` leaves the focus in the field, so the Enter that follows reaches it and sends the
    // answer. That is why there is no `send`.
    async enter(page) {
      await questField(page).fill('New cartridge')
      await page.keyboard.press('Enter')
    },
    again: tap('Retry sending'),
    told: /The answer could not be saved|Checklist not saved yet/,
    isUnderWay: shows('Not saved yet'),
    isKept: (page) => expect(questField(page)).toHaveValue('New cartridge'),
    // The order matters. The button to retry has to be gone first, as a reload during an unsaved
    // answer could drop it. The reload then throws away what the page holds in memory, so the
    // value read last has been loaded anew.
    async isSaved(page) {
      await expect(button(page, 'Retry sending')).toBeHidden()
      await page.reload()
      await expect(questField(page)).toHaveValue('New cartridge')
    },
  },
  {
    name: "a photo for a checklist's point",
    isLikeAnother: true,
    login: 'technician',
    address: item('/repair/detail', 'Tap drips'),
    endpoint: 'attachement/add',
    // Like the upload, but the button sits in a dialog that two taps lead to. The wait for the
    // chooser starts before all three taps and is awaited only after the last one.
    async enter(page) {
      const chooser = page.waitForEvent('filechooser')
      await button(page, 'Options for Shut off the water').tap()
      await tapEntry(page, 'Add attachment')
      await button(topDialog(page), 'Upload file').tap()
      await (await chooser).setFiles(PICTURE)
    },
    // A file that failed offers itself for another try, and this button is there only for such a
    // file.
    isKept: (page) => expect(button(page, 'Send me.svg again')).toBeVisible(),
    // Nothing here ticks the point by hand: a saved photo is expected to tick it. So both the tick
    // and the file name have to show.
    async isSaved(page) {
      await expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeChecked()
      await expect(page.getByText('me.svg')).toBeVisible()
    },
  },
  {
    name: 'a status action',
    isAction: true,
    isTypical: true,
    login: 'technician',
    address: item('/repair/detail', 'Water stain on the ceiling is spreading'),
    endpoint: 'tasks2/doAction',
    // Accepting sends at once, with no sheet in between. Completing a repair, further below, opens
    // one from the same kind of step.
    send: (page) => statusStep(page, 'Accept'),
    hasNextStep: true,
    isKept: shows('Not accepted'),
    // The state is read in the header of the first article, so that "Open" elsewhere on the page
    // does not count.
    isSaved: (page) => expect(page.getByRole('article').locator('header').first()).toContainText('Open'),
  },
  {
    name: 'a status action in a list',
    isAction: true,
    login: 'technician',
    address: '/repair',
    endpoint: 'tasks2/doAction',
    // Searched within the one row, since other rows of the list can offer the same step.
    send: (page) => button(stainRow(page), 'Accept'),
    hasNextStep: true,
    // Both checks read the same row: "Not accepted" turns into "Open" there when the action is
    // through.
    isKept: (page) => expect(stainRow(page)).toContainText('Not accepted'),
    isSaved: (page) => expect(stainRow(page)).toContainText('Open'),
  },
  {
    name: 'a like',
    isAction: true,
    login: 'manager',
    address: post('/ideas/detail', 'Umbrellas to borrow at the door'),
    endpoint: 'ideas/like*',
    send: tap('Like'),
    isKept: shows('One person liked this idea.'),
    isSaved: shows('You and one other person liked this idea.'),
  },
  {
    name: 'a moment',
    isTypical: true,
    login: 'manager',
    address: '/moments/create/1',
    endpoint: 'moments/save',
    // This field is named after the whole page, and the match on its name is not exact.
    enter: (page) => page.getByRole('textbox', { name: 'Create moment' }).fill('First snow on the terrace'),
    send: tap('Post'),
    told: /Error saving moment data/,
    // Compares the text of the element, not a value. `toHaveValue` works only on inputs, text
    // areas and selects and throws on another editable element.
    isKept: (page) =>
      expect(page.getByRole('textbox', { name: 'Create moment' })).toHaveText('First snow on the terrace'),
    // The new moment is expected at the top of the list, so only the first article is looked at.
    isSaved: (page) => expect(page.getByRole('article').first()).toContainText('First snow on the terrace'),
  },
  {
    name: "an idea's new state",
    title: 'The stand is ordered',
    isForm: true,
    isSheet: true,
    isTypical: true,
    login: 'manager',
    address: post('/ideas/detail', 'Umbrellas to borrow at the door'),
    endpoint: 'ideas/submitNewStatus',
    // The field exists only once the tap has opened the sheet, so the order cannot be turned
    // round.
    async enter(page) {
      await button(page, 'Change status').tap()
      await inDialogText(page).fill('The stand is ordered')
    },
    // Looks for the button in the dialog alone, so a "Save" on the page below is left out.
    send: (page) => inDialog(page, 'Save'),
    isKept: (page) => expect(inDialogText(page)).toHaveText('The stand is ordered'),
    // Looks in the article on the page below, so the words in the sheet's own field do not count.
    isSaved: (page) => expect(page.getByRole('article').getByText('The stand is ordered')).toBeVisible(),
  },
  {
    name: 'an article',
    login: 'manager',
    address: '/handbooks/create/1?categoryID=6030',
    endpoint: 'article/create',
    // Both the title and the text are filled in, while the checks below go by the title.
    async enter(page) {
      await textbox('Title')(page).fill('Folding towels')
      await textbox('Text')(page).fill('In thirds, the seam inside.')
    },
    send: tap('Save'),
    isKept: (page) => expect(textbox('Title')(page)).toHaveValue('Folding towels'),
    // The title has to turn up as a heading, which its text field is not.
    isSaved: (page) => expect(page.getByRole('heading', { name: 'Folding towels' })).toBeVisible(),
  },
  {
    name: 'a declined article',
    title: 'Stoves are the kitchen’s job',
    isForm: true,
    isSheet: true,
    login: 'manager',
    address: article('Fire alarm: what to do'),
    endpoint: 'article/approveArticle',
    // This tap on "Decline" only opens the sheet for the reason. Nothing is sent yet.
    async enter(page) {
      await button(page, 'Decline').tap()
      await inDialogText(page).fill('Stoves are the kitchen’s job')
    },
    // Has the same name as the button that opened the sheet, so it has to be sought inside the
    // dialog.
    send: (page) => inDialog(page, 'Decline'),
    isKept: (page) => expect(inDialogText(page)).toHaveText('Stoves are the kitchen’s job'),
    // Goes by the choice being gone rather than by the reason being shown: once the article is
    // declined, "Approve" is no longer on offer. A hidden check also passes when the button does
    // not exist at all.
    isSaved: (page) => expect(button(page, 'Approve')).toBeHidden(),
  },
  {
    name: 'a parked repair',
    isForm: true,
    isSheet: true,
    isLikeAnother: true,
    login: 'technician',
    address: item('/repair/detail', 'Tap drips'),
    endpoint: 'tasks2/setSecondaryState',
    // The sheet comes from the options menu. The reason is chosen by its visible label before the
    // note is typed.
    async enter(page) {
      await chooseOption(page, 'Park repair')
      await topDialog(page).getByRole('combobox').selectOption({ label: 'Waiting for parts' })
      await inDialogText(page).fill('The seal is ordered')
    },
    send: (page) => inDialog(page, 'Park'),
    told: /Error sending information/,
    isKept: (page) => expect(inDialogText(page)).toHaveText('The seal is ordered'),
    // Limited to the main part of the page, where the note stands once the repair is parked.
    isSaved: (page) => expect(page.getByRole('main').getByText('The seal is ordered')).toBeVisible(),
  },
  {
    name: 'the result of a repair',
    title: 'Levelled the cabin',
    isForm: true,
    isSheet: true,
    isLikeAnother: true,
    login: 'outside',
    address: item('/repair/detail', 'Guest lift stops below the floor'),
    endpoint: 'tasks2/doAction',
    // Unlike accepting, completing asks for a result first, so the tap on the step belongs to
    // `enter` and the button in the sheet is what sends.
    async enter(page) {
      await statusStep(page, 'Complete').tap()
      await inDialogText(page).fill('Levelled the cabin')
    },
    send: (page) => inDialog(page, 'Complete'),
    isKept: (page) => expect(inDialogText(page)).toHaveText('Levelled the cabin'),
    // The result is looked for in an element with the role `status`, which keeps the text field of
    // the sheet out of the match.
    isSaved: (page) =>
      expect(page.getByRole('status').filter({ hasText: 'Levelled the cabin' })).toBeVisible(),
  },
  {
    name: 'a room that is sent back',
    title: 'Mirror is smeared',
    isForm: true,
    isSheet: true,
    isLikeAnother: true,
    login: 'supervisor',
    address: '/housekeeping',
    endpoint: 'allocatedWork/status',
    // `openWork` goes to the list itself and waits for the room's heading, so the tap on "Regress"
    // meets the right work. Its default list is the address given above.
    async enter(page) {
      await openWork(page, 'Room 202')
      await action(page, 'Regress').tap()
      await inDialogText(page).fill('Mirror is smeared')
    },
    // The sheet's button shares its name with the action that opened it, and only the one in the
    // dialog sends.
    send: (page) => inDialog(page, 'Regress'),
    isKept: (page) => expect(inDialogText(page)).toHaveText('Mirror is smeared'),
    // The step disappears from the work's actions once the room has been sent back. `action` looks
    // in that group alone, so a button in the sheet does not disturb this.
    isSaved: (page) => expect(action(page, 'Regress')).toBeHidden(),
  },
  {
    name: 'a corrected reading',
    isForm: true,
    isSheet: true,
    isLikeAnother: true,
    login: 'technician',
    address: '/assets/detail/111',
    endpoint: 'assetManagement/modifyMeasurement',
    // A page may list several readings, each with its own button, so the first is taken. The label
    // is matched by its beginning, whatever follows "Value".
    async enter(page) {
      await button(page, 'Edit measurement').first().tap()
      await page.getByLabel(/^Value/).fill('1100')
    },
    send: (page) => inDialog(page, 'Save'),
    // Saving a correction raises a question, and only its "Edit" lets the request go. `inDialog`
    // matches names exactly, so "Edit measurement" is not taken for it.
    confirm: (page) => inDialog(page, 'Edit'),
    // The field holds the bare digits, 1100. The saved reading shows as 1,100.0 m³, with a
    // separator and one decimal, so the two checks cannot be mixed up.
    isKept: (page) => expect(page.getByLabel(/^Value/)).toHaveValue('1100'),
    isSaved: shows('1,100.0 m³'),
  },
  {
    name: 'an import from the wiki',
    login: 'manager',
    address: '/handbooks?categoryID=6000',
    endpoint: 'confluence/articles/import',
    isForm: true,
    isUnlisted: true,
    // The category is chosen in a second dialog above the form, hence `topDialog` for the last
    // tap. The tag is typed before that, and it has to survive the choice.
    async enter(page) {
      await chooseOption(page, 'Import from the wiki')
      await textbox('Tag')(page).fill('towels')
      await button(page, 'Target category').tap()
      await topDialog(page).getByText('Maintenance').tap()
    },
    send: (page) => inDialog(page, 'Import'),
    isKept: (page) => expect(textbox('Tag')(page)).toHaveValue('towels'),
    // With no list to show the result, the form closing is the sign that the import was taken.
    isSaved: (page) => expect(textbox('Tag')(page)).toBeHidden(),
  },
  {
    name: 'a work status',
    isAction: true,
    login: 'attendant',
    address: work('housekeeping', '204'),
    endpoint: 'allocatedWork/status',
    // Sought in the group of actions, so the same words elsewhere on the page are not tapped.
    send: (page) => action(page, 'Start cleaning'),
    hasNextStep: true,
    isKept: shows('Cleaning pending'),
    // The next step has to be present and usable. A button that shows but is still disabled does
    // not pass.
    isSaved: (page) => expect(action(page, 'Pause')).toBeEnabled(),
  },
  {
    name: 'a minibar charge',
    isAction: true,
    isTypical: true,
    login: 'attendant',
    address: minibar('204'),
    endpoint: 'minibar/debitMinibarStock',
    ...typed((page) => page.getByRole('textbox', { name: 'Beer' }), '3'),
    send: tap('Submit consumption'),
    // Submitting raises a question first, and the charge goes out only with "Continue".
    confirm: (page) => inDialog(page, 'Continue'),
    isSaved: shows('Booked'),
  },
  {
    name: 'a chat message',
    title: 'The lift is free again',
    words: messageField,
    isTypical: true,
    login: 'manager',
    address: chatPage('Rooms of the day'),
    endpoint: 'chat/*/messages',
    // Polls until the demo's chat server counts exactly one connected socket, that of the page. A
    // failure staged earlier could be undone by the app itself when the connection comes up.
    settle: (demo) => expect.poll(() => chatSocketOf(demo).sockets.sockets.size).toBe(1),
    enter: (page) => messageField(page).fill('The lift is free again'),
    send: tap('Send'),
    again: tap('Not sent yet. Tap to try again.'),
    told: /^Not sent yet/,
    // The message is in the chat at once, so its icon is what tells a message on its way from one
    // that has arrived.
    isUnderWay: (page) =>
      expect(message(page, 'The lift is free again').getByRole('img', { name: 'Sending' })).toBeVisible(),
    isKept: shows('The lift is free again'),
    // The count comes first because the text alone shows even before the answer: one message means
    // that trying again has not doubled it. The icon then tells that it has arrived.
    async isSaved(page) {
      await expect(message(page, 'The lift is free again')).toHaveCount(1)
      await expect(message(page, 'The lift is free again').getByRole('img', { name: 'Sent' })).toBeVisible()
    },
  },
  {
    name: 'an edited chat message',
    title: 'It is confirmed',
    words: messageField,
    isInThread: true,
    isForm: true,
    login: 'manager',
    address: chatPage('Rooms of the day'),
    endpoint: 'chat/*/messages/*',
    // Edit is chosen from the menu of the message with these words. The field is the one for new
    // messages, and `fill` replaces its whole content.
    async enter(page) {
      await choose(page, 'the tour operator has confirmed', 'Edit')
      await messageField(page).fill('It is confirmed')
    },
    send: tap('Save'),
    told: /Your message was not sent/,
    isKept: (page) => expect(messageField(page)).toHaveText('It is confirmed'),
    // The new words alone would not prove much, so the mark "(Edited)" has to stand on the same
    // message.
    isSaved: (page) => expect(message(page, 'It is confirmed')).toContainText('(Edited)'),
  },
  {
    name: 'the first message of a chat',
    login: 'manager',
    address: '/chat/contacts',
    endpoint: 'v2/chat',
    // Starts from the contacts: the tap on a person leads to the message field, and the chat is
    // created by the first message, hence an endpoint without a chat's number.
    async enter(page) {
      await page.getByText('Agnieszka Wójcik').tap()
      await messageField(page).fill('Welcome to the team')
    },
    send: tap('Send'),
    again: tap('Not sent yet. Tap to try again.'),
    told: /^Not sent yet/,
    isKept: shows('Welcome to the team'),
    // Counts to one, so a first message that was sent twice fails too.
    isSaved: (page) => expect(message(page, 'Welcome to the team')).toHaveCount(1),
  },
  {
    name: 'a group name',
    login: 'manager',
    address: chatPage('Heads of department', '/edit'),
    endpoint: 'chat/*/edit/name',
    isForm: true,
    ...typed(textbox('Group name'), 'Morning round'),
    send: tap('Save'),
    // The heading has to carry the new name. Typing it into the field does not change that.
    isSaved: (page) => expect(page.getByRole('heading', { name: 'Morning round' })).toBeVisible(),
  },
  {
    name: 'the participants of a chat',
    isForm: true,
    login: 'manager',
    address: chatPage('Heads of department', '/recipient-selection?networkFilter=1'),
    endpoint: 'chat/*/edit/recipients',
    // A tap toggles, so the kitchen must not be chosen beforehand. It also has to bring the number
    // of participants to 8, because `send` looks for "Confirm participants (8)"; a change to the
    // demo's members or groups changes that label.
    enter: (page) => page.getByRole('checkbox', { name: /^Kitchen/ }).tap(),
    send: tap('Confirm participants (8)'),
    confirm: (page) => inDialog(page, 'Continue'),
    isKept: (page) => expect(page.getByRole('checkbox', { name: /^Kitchen/ })).toBeChecked(),
    // The `$` makes the address end with the chat's number. `chat/12` fits, while
    // `chat/12/recipient-selection` does not, so the page has to have gone back to the chat.
    isSaved: (page) => expect(page).toHaveURL(/chat\/\d+$/),
  },
  {
    name: 'a reading',
    login: 'technician',
    address: '/asset/add/measurement/111',
    endpoint: 'assetManagement/saveMeasurement',
    ...typed((page) => page.getByLabel(/^Value/), '1100'),
    send: tap('Save'),
    isSaved: shows('1,100.0 m³'),
  },
  {
    name: 'a profile',
    isTypical: true,
    login: 'manager',
    address: `/settings/profileSettings?userID=${USER.manager}`,
    endpoint: 'user/changeUserSettings',
    isForm: true,
    ...typed((page) => field(page, 'Position'), 'Director'),
    // Where the page has several buttons of this name, the last one is taken.
    send: (page) => button(page, 'Save').last(),
    told: /Something went wrong changing the settings/,
    isSaved: shows('Director · Management'),
  },
  {
    name: 'a dashboard module',
    login: 'manager',
    address: '/dashboard',
    endpoint: 'dashboard/editModule',
    isForm: true,
    // The title field belongs to one module, so the dashboard has to be in editing and that module
    // open before it can be filled.
    async enter(page) {
      await chooseOption(page, 'Edit dashboard')
      await button(page, 'Edit module: Status repairs').tap()
      await field(page, 'Title').fill('What is open')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Title')).toHaveValue('What is open'),
    // The module's new title shows as a heading, which the text field is not.
    isSaved: (page) => expect(page.getByRole('heading', { name: 'What is open' })).toBeVisible(),
  },
  {
    name: 'a cluster of properties',
    login: 'manager',
    address: '/analytics?type=member',
    endpoint: 'analytics/areaSave',
    // The name and the properties are both set before saving, but only the name is checked
    // afterwards.
    async enter(page) {
      // Waits for the page's content before the options are opened, so that the menu is that of
      // the finished page.
      await expect(page.getByRole('heading', { name: 'Active members' })).toBeVisible()
      await chooseOption(page, 'New cluster')
      await field(page, 'Name').fill('By the sea')
      await page.getByLabel('Properties').tap()
      // The name may stand in the list more than once, and a tap needs a single match.
      await topDialog(page).getByText('Silberbucht Resort').first().tap()
      // Closes the list of properties on top. The form below has to stay open, since `send` and
      // `isKept` still need it.
      await page.keyboard.press('Escape')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Name')).toHaveValue('By the sea'),
    // The form's heading disappears when the cluster is saved. The check does not look for the
    // cluster itself.
    isSaved: (page) => expect(page.getByRole('heading', { name: 'New cluster' })).toBeHidden(),
  },
  {
    name: 'a scheduled report',
    login: 'manager',
    address: '/reports/detail/1',
    endpoint: 'report/saveReportSchedule',
    isForm: true,
    // The report opens for reading, and its title field is there only after "Edit".
    async enter(page) {
      await button(page, 'Edit').tap()
      await field(page, 'Title of the report').fill('Repairs for the owners')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Title of the report')).toHaveValue('Repairs for the owners'),
    isSaved: (page) => expect(page.getByRole('heading', { name: 'Repairs for the owners' })).toBeVisible(),
  },
  {
    name: 'an e-mail address',
    login: 'manager',
    address: '/settings/emailSettings',
    endpoint: 'user/changeEmail',
    isForm: true,
    // Both fields get the same address. The repeated one is filled last and is the one that
    // `isKept` reads.
    async enter(page) {
      await field(page, 'E-mail').fill('helena@lindenkai.example')
      await field(page, 'Repeat e-mail').fill('helena@lindenkai.example')
    },
    send: tap('Save'),
    isKept: (page) => expect(field(page, 'Repeat e-mail')).toHaveValue('helena@lindenkai.example'),
    isSaved: shows('Your changes have been saved.'),
  },
  {
    name: 'feedback',
    login: 'manager',
    address: '/feedback',
    endpoint: 'feedback/submit',
    isForm: true,
    isUnlisted: true,
    // The kind of feedback is chosen before the text. The field is taken by its position, as the
    // first on the page, so another text field above it would break both this and `isKept`.
    async enter(page) {
      await page.getByText('Suggest improvement').tap()
      await page.getByRole('textbox').first().fill('A darker night mode')
    },
    send: tap('Send'),
    // Finds the field in the same way as `enter` does, so both speak of the same one.
    isKept: (page) => expect(page.getByRole('textbox').first()).toHaveValue('A darker night mode'),
    isSaved: shows('Feedback sent.'),
  },
]
