// @vitest-environment node
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { describe, expect, it, onTestFinished } from 'vitest'
import { extract } from './extract.ts'
import { findProblems } from './findProblems.ts'
import { generateCatalogue } from './generate.ts'
import { mergeIntoSource, readAnswers, writeList } from './answers.ts'
import { ENGLISH, type Language, languages, sourcePath } from './languages.ts'
import { byCategory, sourceKeyOf } from './sources.ts'
import { NOTES, unusedTexts, workList } from './workList.ts'

const IMPORT = "import { t, tn, mark, tKey } from '@/i18n/lang'"

/**
 * The first match in the order of `languages` wins, so "de_DE" gives the German that the variants
 * fall back on, not one of them.
 */
function languageOf(id: string): Language {
  const language = languages.find((candidate) => candidate.id.startsWith(id))
  if (!language) throw new Error(`There is no language ${id}`)
  return language
}
const german = languageOf('de_DE')

/** A project with one source file; `translations` are German unless another language is given. */
function project(code: string, translations: object = {}, more: Record<string, object> = {}): string {
  const root = mkdtempSync(join(tmpdir(), 'texts-'))
  // Vitest ties this to the running test, so `project` has to be called inside a test, not while
  // the tests are being collected.
  onTestFinished(() => rmSync(root, { recursive: true }))
  // What `more` holds is spread last, so an entry for the German source there replaces
  // `translations`. The English source gives two labels, which the tests below have to reckon
  // with: "Done" for a code word, and "Category" for "List".
  const files = {
    'src/screen.ts': `${IMPORT}\n${code}`,
    [sourcePath(ENGLISH)]: JSON.stringify({ tasks: { doneTaskState: 'Done', List: 'Category' } }),
    [sourcePath(german.id)]: JSON.stringify(translations, null, 2),
    ...Object.fromEntries(Object.entries(more).map(([file, content]) => [file, JSON.stringify(content)])),
  }
  for (const [file, content] of Object.entries(files)) {
    // With `recursive`, a folder that an earlier file has already made is no error; the sources
    // share one.
    mkdirSync(dirname(join(root, file)), { recursive: true })
    writeFileSync(join(root, file), content)
  }
  return root
}

it('finds texts in the script and the template of a component', () => {
  const component = `<script setup lang="ts">
import { mark, t as translate, tn } from '@/i18n/lang'
const title = mark('Rooms', 'header')
// translate('In a comment', 'home')
</script>
<template>
  <p v-if="open" :title="translate(done ? 'Done' : 'Open', 'tasks')">
    <b v-for="n in counts">{{ tn('1 day', '%number days', n, 'poll') }}</b>
    {{ translate('Type', props.langDomain) }} {{ other.translate('Not ours', 'home') }}
  </p>
</template>`
  // The ending ".vue" matters: by it the code is taken apart as a component, and not read as one
  // module.
  const { keys, problems } = extract('Room.vue', component)

  expect(problems).toEqual([])
  // Both branches of the condition count, and a category given as `props.langDomain` stands for
  // four. The call in the comment gives no key, nor does `other.translate`, which is not the
  // imported function. Lines are those of the whole component, also for expressions in its
  // template.
  expect(
    keys.map(({ line, category, text, plural }) => [line, category, text, plural].join(' ').trim()),
  ).toEqual([
    '3 header Rooms',
    '7 tasks Done',
    '7 tasks Open',
    '8 poll 1 day %number days',
    '9 tasks Type',
    '9 repairs Type',
    '9 guestRequests Type',
    '9 tmTool Type',
  ])
})

describe('the text check', () => {
  it.each([
    ["() => t(title, 'tasks')", 'text must be written out'],
    ["() => tn('One', many, 2, 'tasks')", 'text must be written out'],
    ["() => tKey(`${field} is required`, 'asset')", 'text must be written out'],
    ["() => t('Save', category)", 'category must be written out'],
    ["() => t('Save', 'attachements')", '"attachements" is no category'],
    ["t('Save', 'tasks')", 'change of language'],
    ["() => label === t('Save', 'tasks')", 'must not be compared'],
    ["() => t('<b>Save</b>', 'tasks')", 'no markup'],
    ["mark('lostTaskState', 'tasks')", 'is a code word'],
  ])('refuses %s', (code, message) => {
    // Without languages, only the code is checked. The array of one also demands that nothing else
    // is reported.
    const problems = findProblems(project(code), [])
    expect(problems).toMatchObject([{ file: 'src/screen.ts', line: 2 }])
    expect(problems[0]?.message).toContain(message)
  })

  it("refuses a word of the server's that no catalogue has", () => {
    const root = project("mark('Pushed', 'tasks')")
    mkdirSync(join(root, 'demo-server'))
    // "Pushed" is known because the screen marks it, and "List" because the English source has it.
    // "Comments" is in neither, so it alone is reported.
    const words = "[mark('Pushed', 'tasks'), mark('List', 'tasks'), mark('Comments', 'tasks')]"
    // Written by hand, because `project` would turn the code into JSON.
    writeFileSync(join(root, 'demo-server/seed.ts'), `import { mark } from './lang'\nconst words = ${words}`)
    expect(findProblems(root, []).map(({ line, message }) => [line, message])).toEqual([
      [2, expect.stringContaining('"Comments" under "tasks"')],
    ])
  })

  it('accepts labelled code words and keys built at run time', () => {
    // Counterpart to the refusals above: "doneTaskState" has a label in the English source, which
    // "lostTaskState" lacks. `tKey` may take a text and a category that are put together at run
    // time, as long as the text follows a pattern such as this one.
    const code = "() => [t('doneTaskState', 'tasks'), tKey(`${state}TaskState`, item.category)]"
    expect(findProblems(project(code, { tasks: { doneTaskState: 'Erledigt' } }), [german])).toEqual([])
  })

  it.each([
    ['Hello %name', 'Hallo %nom', 'placeholders'],
    ['Hello %name', 'Hallo %name%', 'placeholders'],
    ['Claim ', 'Übernehmen', 'blank'],
    ['Save', '<i>Speichern</i>', 'no markup'],
    ['Save', ['Speichern'], 'one text'],
    ['Save', ' ', 'is empty'],
    ['Save', 'Speichern\n', 'no line break'],
    ['Delete "%title"?', '\\"%title\\" löschen?', 'no backslash'],
    ['Save', 'Save', 'not translated'],
    ['doneTaskState', 'doneTaskState', 'not translated'],
    ['Save', 'Сохранить', 'another script'],
    ['Log in', 'Melde dich an', 'formally'],
    ['One day-|-%count days', ['Ein Tag'], '2 forms'],
    ['One day-|-%count days', ['Ein Tag', 'Tage'], 'placeholders'],
  ])('refuses "%s" translated as %j', (key, value, message) => {
    const problems = findProblems(project('', { tasks: { List: 'Kategorie', [key]: value } }), [german])
    expect(problems).toMatchObject([{ file: sourcePath(german.id), line: 4 }])
    expect(problems[0]?.message).toContain(message)
  })

  // The Russian first form also serves 21, as 21 % 10 is 1 and 21 % 100 is not 11, so it has to
  // contain "%count". The German "Ein Tag" serves 1 alone and may leave it out.
  it.each([
    ['de_DE.utf8.quivora_du', 'Log in', 'Melden Sie sich an', 'informally'],
    ['ru', 'One day-|-%count days', ['Один день', '%count дня', '%count дней'], 'placeholders'],
    ['ru', 'Report', 'Отчёт', 'е for ё'],
    ['ru', 'Save', 'Sохранить', 'two scripts'],
    ['el', 'Save?', 'Αποθήκευση?', 'semicolon'],
    ['ka', 'Save', 'Შენახვა', 'no capital letters'],
    ['th', 'Save', 'Speichern', 'no letter of its language'],
  ])('refuses in %s "%s" translated as %j', (id, key, value, message) => {
    const language = languageOf(id)
    const source = { [sourcePath(language.id)]: { tasks: { [key]: value } } }
    const problems = findProblems(project('', {}, source), [language])
    // Sources given through `more` are written on a single line, so only the messages are compared
    // here.
    expect(problems.map((problem) => problem.message)).toEqual([expect.stringContaining(message)])
  })

  // Texts are compared in lower case and without the acute accent, and the verb by its first five
  // letters. "Ακύρωση" becomes "ακυρω", which is found in "να ακυρωθει". Of two texts that are
  // alike, the later one in the row is reported.
  it.each([
    [
      'et',
      { mobileApp: { Cancel: 'Loobu' }, tasks: { Discard: 'Ülesandest loobuda' } },
      'the verb of "Loobu"',
    ],
    ['tr', { mobileApp: { Cancel: 'İptal' }, home: { Discard: 'İptal et' } }, 'the verb of "İptal"'],
    ['el', { mobileApp: { Cancel: 'Ακύρωση' }, home: { Discard: 'Να ακυρωθεί' } }, 'the verb of "Ακύρωση"'],
    [
      'ru',
      { user: { Name: 'Имя', 'First name': 'имя' } },
      'stands for "Name" and, beside it, for "First name"',
    ],
  ])('refuses what looks alike side by side in %s: %j', (id, source, message) => {
    const language = languageOf(id)
    const problems = findProblems(project('', {}, { [sourcePath(language.id)]: source }), [language])
    expect(problems.map((problem) => problem.message)).toEqual([expect.stringContaining(message)])
  })

  // The exceptions to the refusals above: Japanese may drop the blank at the end of "Claim ", and
  // names such as "PDF" may stand beside another script. "Status" may stay as it is because the
  // glossary lists it under `kept`.
  it.each([
    ['ja', { 'Claim ': '担当する', 'PDF %name': 'PDF %name', 'QR code': 'QRコード' }],
    ['ru', { 'One day-|-%count days': ['%count день', '%count дня', '%count дней'], 'PDF file': 'PDF-файл' }],
    ['de', { Status: 'Status', '%count of %number': '%count / %number' }],
  ])('accepts in %s %j', (id, tasks) => {
    const language = languageOf(id)
    const glossary = sourcePath(language.id).replace('.json', '.glossary.json')
    const files = { [sourcePath(language.id)]: { tasks }, [glossary]: { kept: ['Status'] } }
    expect(findProblems(project('', {}, files), [language])).toEqual([])
  })
})

describe('a partly translated language', () => {
  // A function, so that each call writes its project within the test that uses it. "Save" is given
  // twice, to show that the text under "tasks" goes before the one for every category.
  const halfDone = () =>
    project("() => [t('Save', 'tasks'), t('Save', 'news'), t('Send', 'tasks'), t('Done', 'news')]", {
      '*': { Save: 'Speichern', Done: 'Erledigt', Category: 'Kategorie' },
      tasks: { Save: 'Sichern', Gone: 'Weg' },
    })

  it('ships its translations and the English labels, but nothing unused', () => {
    const shipped = generateCatalogue(halfDone(), german)
    // The braces are part of the expected text, so it also proves that neither the untranslated
    // "Send" nor the unused "Gone" is shipped under "tasks".
    expect(shipped).toContain(
      '"tasks":{"doneTaskState-|-":"Erledigt","List-|-":"Kategorie","Save-|-":"Sichern"}',
    )
    expect(shipped).toContain('"news":{"Save-|-":"Speichern","Done-|-":"Erledigt"}')
  })

  it('has what is missing on its work list, and unused texts apart', () => {
    expect(workList(halfDone(), german).map(({ value }) => value)).toEqual(['Send'])
    expect(unusedTexts(halfDone(), german)).toMatchObject([{ text: 'Gone' }])
  })
})

it('takes numbered answers from the work list into the source', () => {
  const code =
    "() => [t('Open', 'tasks'), t('Open', 'chat'), t('Claim ', 'tasks'), tn('One day', '%count days', 2, 'poll'), t('Save', 'poll')]"
  // The note for "chat" differs from the general one, which splits "Open" into two lines of the
  // work list.
  const notes = { '*': { Open: 'state' }, chat: { Open: 'button' } }
  // "Done" and "Category" translate the two labels of the English source, which would otherwise be
  // on the list as well.
  const root = project(code, { '*': { Done: 'Erledigt', Category: 'Kategorie' } }, { [NOTES]: notes })
  const list = writeList(workList(root, german))
  expect(list.split('\n')).toEqual([
    '1\tOpen\tstate\ttasks\tscreen.ts',
    '2\tOpen\tbutton\tchat\tscreen.ts',
    '3\tClaim␣\t\ttasks\tscreen.ts',
    '4\tOne day | %count days\t\tpoll\tscreen.ts',
    '5\tSave\t\tpoll\tscreen.ts',
  ])

  const answers = '2 Öffnen\n1 Offen\n3 Übernehmen:␣\n4 Ein Tag | %count Tage\n5 Save\n9 Neun'
  const { entries, faults } = readAnswers(root, german, list, answers)
  expect(faults).toEqual([expect.stringContaining('5 Save'), expect.stringContaining('9 Neun')])
  // An answer goes to the section for every category, except where the list told a category apart,
  // as with "Open" in "chat".
  expect(byCategory(mergeIntoSource(root, german, entries), sourceKeyOf)).toEqual({
    '*': {
      'Claim ': 'Übernehmen: ',
      Category: 'Kategorie',
      Done: 'Erledigt',
      'One day-|-%count days': ['Ein Tag', '%count Tage'],
      Open: 'Offen',
    },
    chat: { Open: 'Öffnen' },
  })
})

it('gives a variant only what may have to differ', () => {
  // The other edition calls "List" by another name than the main English source, which has
  // "Category", so the inherited "Kategorie" may no longer fit there.
  const english = { tasks: { List: 'List' } }
  const root = project(
    "() => [t('Log in', 'user'), t('Save', 'user')]",
    { '*': { 'Log in': 'Melden Sie sich an', Save: 'Speichern', Done: 'Erledigt', Category: 'Kategorie' } },
    { [sourcePath('en_US.utf8.vorlane')]: english },
  )
  const listed = (id: string) =>
    workList(root, languageOf(id)).map(({ value, inherited }) => [value, inherited])
  // "Melden Sie sich an" addresses the reader formally and has to be looked at again; "Speichern"
  // addresses nobody and is simply inherited.
  expect(listed('de_DE.utf8.quivora_du')).toEqual([['Log in', 'Melden Sie sich an']])
  expect(listed('de_DE.utf8.vorlane')).toEqual([['List', 'Kategorie']])
  // This variant differs in both address and edition, so it gets both texts. The nearer variants
  // have no source here, so what it inherits comes from the main German one.
  expect(listed('de_DE.utf8.vorlane_du')).toEqual([
    ['Log in', 'Melden Sie sich an'],
    ['List', 'Kategorie'],
  ])
})
