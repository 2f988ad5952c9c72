import { isEnglish, languages } from './texts/languages.ts'
import { workList } from './texts/workList.ts'

const translated = languages.filter(({ id }) => !isEnglish(id))
const language = translated.find(({ id }) => id === process.argv[2])

if (language) {
  console.log(JSON.stringify(workList(process.cwd(), language), null, 2))
} else {
  console.error(`Name one of these languages: ${translated.map(({ id }) => id).join(', ')}`)
  process.exitCode = 1
}
