import { findProblems } from './texts/findProblems.ts'
import { languages } from './texts/languages.ts'

const problems = findProblems(process.cwd(), languages)
for (const { file, line, message } of problems) console.error(`${file}:${line}  ${message}`)

if (problems.length > 0) {
  console.error('\nThe rules for texts are in docs/texts.md.')
  process.exitCode = 1
}
