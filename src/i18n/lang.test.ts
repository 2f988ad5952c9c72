/*
 * Checks how texts are found, counted and filled in. The lookup tests put a small catalogue
 * straight into `activeLocale`; the catalogue tests load theirs through `localeLoader`. Both
 * change that shared locale, so each test sets the one it needs before it reads a text.
 */
import { computed } from 'vue'
import { beforeEach, describe, expect, it } from 'vitest'
import { activeLocale } from './activeLocale'
import { lang, t, tKey, tn } from './lang'
import { DEFAULT_LANGUAGE, localeLoader } from './localeLoader'
import { createLocaleRecord } from './localeRecord'
import { applyReplaces } from './replacements'

const comments = (count: number) => tn('One comment', '%count comments', count, 'news', { '%count': count })

describe('lookup', () => {
  beforeEach(() => {
    // The key joins the singular and the plural with "-|-", and a text without a plural ends in
    // it. The rule gives form 0 for one, form 1 for other numbers below five and form 2 from there
    // on.
    activeLocale.value = createLocaleRecord('xx', (n) => (n === 1 ? 0 : n < 5 ? 1 : 2), {
      news: {
        'Read-|-': 'Gelesen',
        'Quiet-|-': '',
        'One comment-|-%count comments': ['Einer', '%count Stück'],
      },
      mobileApp: { 'May-|-': 'Mai', 'Sun-|-': 'So' },
      custom: { 'Room-|-': 'Suite', 'Read-|-': 'Gesehen' },
    })
  })

  // "Read" is in both `news` and `custom`, and the asked category wins; "Room" is found in
  // `custom` alone. The category "constructor" makes sure that a property inherited by every
  // object is not taken for a category.
  it.each([
    ['Read', 'news', 'Gelesen'],
    ['Quiet', 'news', ''],
    ['Room', 'news', 'Suite'],
    ['Unknown', 'news', 'Unknown'],
    ['Unknown', 'constructor', 'Unknown'],
  ])('shows "%s" in %s as "%s"', (text, category, shown) => {
    expect(t(text, category)).toBe(shown)
  })

  it('picks the form by the plural rule, and the English plural where the form is missing', () => {
    // Seven asks for form 2, but the entry has only two forms, so the plural from the call is
    // used.
    expect([1, 3, 7].map(comments)).toEqual(['Einer', '3 Stück', '7 comments'])
  })

  it('takes month and day names from the catalogue', () => {
    // Months count from 0 for January and days from 0 for Sunday. Monday has no entry and stays
    // English.
    expect([lang.month(4), lang.monthListShort()[4], lang.dayShort(0), lang.day(1)]).toEqual([
      'Mai',
      'Mai',
      'So',
      'Monday',
    ])
  })
})

// A name is replaced once, at its first place. Values go in as they are: "%room" or "$&" inside a
// value is not replaced again. "%typeName" is not mistaken for "%type", though that is listed
// first, and 0 counts as a value. A bare value fills the first "@{}@".
it.each([
  ['%a and %a', { '%a': 1 }, '1 and %a'],
  ['%name in %room', { '%name': '100%room $&', '%room': 12 }, '100%room $& in 12'],
  ['%typeName: %type', { '%type': 'Repair', '%typeName': 'Heating' }, 'Heating: Repair'],
  ['[user_name] did %percent%', { '[user_name]': 'Ana', '%percent': 0 }, 'Ana did 0%'],
  ['Edit @{}@ @{}@', 0, 'Edit 0 @{}@'],
  ['As it is', {}, 'As it is'],
])('fills "%s" with %j', (text, replacements, filled) => {
  expect(applyReplaces(text, replacements)).toBe(filled)
})

describe('catalogues', () => {
  const VORLANE = 'en_US.utf8.vorlane'
  const SWAHILI = 'sw_TZ.utf8.quivora'

  // The third column is expected from the first two catalogues, the fourth from the last one. A
  // key without a text is shown itself, and a placeholder stays in place because `tKey` gets no
  // replacements here.
  it.each([
    ['inDispatchTaskState', 'tasks', 'To distribute', 'To distribute'],
    ['expiredTaskState', 'tasks', 'Expired', 'Overdue'],
    ['notDoneTaskState', 'tasks', 'Not done', 'Not done'],
    ['Select list', 'tasks', 'Select category', 'Select list'],
    ['/mine', 'header', 'Mine', 'Mine'],
    ['priority_max', 'news', 'priority_max', 'priority_max'],
    ['No access to %quivora', 'admin', 'No access to %quivora', 'No access to %quivora'],
  ])('show %s in %s', async (key, category, main, vorlane) => {
    const shown = []
    // One after the other, as there is a single active locale. The differing catalogue comes last,
    // so its texts must replace those already shown.
    for (const id of [DEFAULT_LANGUAGE, SWAHILI, VORLANE]) {
      await localeLoader.activate(id)
      shown.push(tKey(key, category))
    }
    expect(shown).toEqual([main, main, vorlane])
  })

  it('count in English', async () => {
    await localeLoader.activate(DEFAULT_LANGUAGE)
    expect([0, 1, 2].map(comments)).toEqual(['0 comments', 'One comment', '2 comments'])
    // English goes through its catalogue as well, which turns the "1 seconds" of the code into "1
    // second".
    expect(tn('1 seconds', '%number seconds', 1, 'mobileApp')).toBe('1 second')
  })

  it('change texts that are on screen', async () => {
    await localeLoader.activate(DEFAULT_LANGUAGE)
    // The same computed value is read before and after the switch. It changes only because `t`
    // reads the reactive locale during the computation.
    const label = computed(() => t('Select list', 'tasks'))
    expect(label.value).toBe('Select category')
    await localeLoader.activate(VORLANE)
    expect(label.value).toBe('Select list')
  })
})
