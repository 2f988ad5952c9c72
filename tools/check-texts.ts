/*
 * Prints remarks on the language given as an argument, then the problems in its texts, or in all
 * languages without one.
 */
import { chosenLanguage } from './texts/chosenLanguage.ts'
import { findProblems } from './texts/findProblems.ts'
import { languages } from './texts/languages.ts'
import { remarksOn } from './texts/remarks.ts'
import { unknownNeighbours } from './texts/sideBySide.ts'

const root = process.cwd()
/**
 * An unknown id sets exit code 1 and gives undefined, so every language is checked and the run
 * still fails.
 */
const language = process.argv[2] ? chosenLanguage() : undefined
if (language) for (const remark of remarksOn(root, language)) console.log(remark)

const problems = [...findProblems(root, language ? [language] : languages), ...unknownNeighbours(root)]
for (const { file, line, message } of problems) console.error(`${file}:${line}  ${message}`)

if (problems.length > 0) {
  console.error('\nThe rules for texts are in docs/texts.md.')
  process.exitCode = 1
}
