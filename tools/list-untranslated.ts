/*
 * Prints the work list of one language as a tab-separated table, or nothing without a language.
 */
import { writeList } from './texts/answers.ts'
import { chosenLanguage } from './texts/chosenLanguage.ts'
import { workList } from './texts/workList.ts'

const language = chosenLanguage()
const lines = language ? workList(process.cwd(), language, process.argv.includes('--all')) : []
if (lines.length) console.log(writeList(lines))
