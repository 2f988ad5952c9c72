import { writeList } from './texts/answers.ts'
import { chosenLanguage } from './texts/chosenLanguage.ts'
import { workList } from './texts/workList.ts'

const language = chosenLanguage()
if (language) console.log(writeList(workList(process.cwd(), language)))
