/**
 * Marks a word that the client looks up in its own catalogues, with the category that it looks in. `npm run check:texts`
 * reports one that no catalogue has: it would stay English in every language.
 */
export const mark = <Text extends string>(text: Text, _category: string): Text => text
