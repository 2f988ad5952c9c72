import { isEnglish, type Language, languages } from './languages.ts'

/** The language that the command was given, by its id. */
export function chosenLanguage(): Language | undefined {
  const translated = languages.filter(({ id }) => !isEnglish(id))
  const language = translated.find(({ id }) => id === process.argv[2])
  if (!language) {
    console.error(
      `Name one of these languages:\n${translated.map(({ id, name }) => `${id}  ${name}`).join('\n')}`,
    )
    process.exitCode = 1
  }
  return language
}
