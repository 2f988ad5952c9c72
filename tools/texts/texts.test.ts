// @vitest-environment node
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { describe, expect, it, onTestFinished } from 'vitest'
import { extract } from './extract.ts'
import { findProblems } from './findProblems.ts'
import { generateCatalogue } from './generate.ts'
import { ENGLISH, type Language } from './languages.ts'
import { sourcePath } from './sources.ts'
import { workList } from './workList.ts'

const IMPORT = "import { t, tn, mark, tKey } from '@/i18n/lang'"
const german: Language = {
  id: 'de_DE.utf8.quivora',
  plural: { expression: '(n != 1)', forms: 2 },
  fallback: [ENGLISH],
}

function project(code: string, translations: object = {}): string {
  const root = mkdtempSync(join(tmpdir(), 'texts-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  const files = {
    'src/screen.ts': `${IMPORT}\n${code}`,
    [sourcePath(ENGLISH)]: JSON.stringify({ tasks: { doneTaskState: 'Done', List: 'Category' } }),
    [sourcePath(german.id)]: JSON.stringify(translations, null, 2),
  }
  for (const [file, content] of Object.entries(files)) {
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
  const { keys, problems } = extract('Room.vue', component)

  expect(problems).toEqual([])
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
    const problems = findProblems(project(code), [])
    expect(problems).toMatchObject([{ file: 'src/screen.ts', line: 2 }])
    expect(problems[0]?.message).toContain(message)
  })

  it('accepts labelled code words and keys built at run time', () => {
    const code = "() => [t('doneTaskState', 'tasks'), tKey(`${state}TaskState`, item.category)]"
    expect(findProblems(project(code, { tasks: { doneTaskState: 'Erledigt' } }), [german])).toEqual([])
  })

  it.each([
    ['Hello %name', 'Hallo %nom', 'placeholders'],
    ['Hello %name', 'Hallo %name%', 'placeholders'],
    ['Claim ', 'Übernehmen', 'blank'],
    ['Save', '<i>Speichern</i>', 'no markup'],
    ['Save', ['Speichern'], 'one text'],
    ['One day-|-%count days', ['Ein Tag'], '2 forms'],
    ['One day-|-%count days', ['Ein Tag', 'Tage'], 'placeholders'],
  ])('refuses "%s" translated as %j', (key, value, message) => {
    const problems = findProblems(project('', { tasks: { List: 'Kategorie', [key]: value } }), [german])
    expect(problems).toMatchObject([{ file: sourcePath(german.id), line: 4 }])
    expect(problems[0]?.message).toContain(message)
  })
})

describe('a partly translated language', () => {
  const halfDone = () =>
    project("() => [t('Save', 'tasks'), t('Send', 'tasks')]", {
      tasks: { Save: 'Speichern', List: 'Kategorie', Gone: 'Weg' },
    })

  it('ships its translations and the English labels, but nothing unused', () => {
    expect(generateCatalogue(halfDone(), german)).toContain(
      `('de_DE.utf8.quivora', (n) => Number((n != 1)), {"tasks":{"doneTaskState-|-":"Done","List-|-":"Kategorie","Save-|-":"Speichern"}})`,
    )
  })

  it('gives its translator the English text of what is missing', () => {
    const { missing, unused } = workList(halfDone(), german)
    expect(missing.tasks).toEqual({ Send: 'Send', doneTaskState: 'Done' })
    expect(missing.mobileApp).toMatchObject({ January: 'January', Sun: 'Sun' })
    expect(unused).toEqual({ tasks: { Gone: 'Weg' } })
  })
})
