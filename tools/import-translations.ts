/*
 * Merges translated answers into the source file of one language, using the work list to tell
 * which text each numbered answer belongs to.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { format, resolveConfig } from 'prettier'
import { mergeIntoSource, readAnswers } from './texts/answers.ts'
import { chosenLanguage } from './texts/chosenLanguage.ts'
import { sourcePath } from './texts/languages.ts'
import { byCategory, sourceKeyOf } from './texts/sources.ts'

const language = chosenLanguage()
const [list, answers] = process.argv.slice(3)

if (language && list && answers) {
  const root = process.cwd()
  const read = (file: string) => readFileSync(file, 'utf8')
  const { entries, faults } = readAnswers(root, language, read(list), read(answers))
  const source = byCategory(mergeIntoSource(root, language, entries), sourceKeyOf)
  const path = sourcePath(language.id)
  writeFileSync(
    path,
    await format(JSON.stringify(source), { ...(await resolveConfig(path)), filepath: path }),
  )

  console.log(`${entries.length} texts written to ${path}`)
  for (const fault of faults) console.error(fault)
  // The sound answers are written by now, and the exit code tells that some rows were left out.
  if (faults.length) process.exitCode = 1
} else if (language) {
  // Without a language, chosenLanguage has already complained and set the exit code.
  console.error('Name the file with the work list and the file with the answers.')
  process.exitCode = 1
}
