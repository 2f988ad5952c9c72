/*
 * Finds calls of `t`, `tn`, `mark` and `tKey` in the syntax trees of one source file and turns
 * their literal arguments into keys with a place. `extract` first maps the local import names to
 * the exported ones, then walks the trees and hands each such call to `readCall`. That returns
 * keys and faults side by side, so one call can yield both. Nothing is evaluated: a text counts
 * only if it is a literal or a choice between literals, and a category may also be `langDomain`.
 */
import ts from 'typescript'
import { categories, taskCategories } from './categories.ts'
import { type Script, scriptsOf } from './scripts.ts'
import type { TextKey } from './sources.ts'

interface Place {
  file: string
  line: number
}

export interface Problem extends Place {
  message: string
}

export interface Extraction {
  keys: (TextKey & Place)[]
  problems: Problem[]
}

/**
 * Matches `./lang`, `../lang.ts` and `i18n/lang`, but not `./languages.ts`, because `\b` wants the
 * word to end after `lang`.
 */
const LOOKUP_MODULE = /(i18n|\.)\/lang\b/

/** The local names of what a file imports from the lookup, each with its exported name. */
function importedNames(scripts: Script[]): Map<string, string> {
  const specifiers = scripts
    .flatMap(({ tree }) => tree.statements.filter(ts.isImportDeclaration))
    .filter((declaration) => LOOKUP_MODULE.test(declaration.moduleSpecifier.getText()))
    .flatMap(({ importClause }) => {
      const bindings = importClause?.namedBindings
      return bindings && ts.isNamedImports(bindings) ? [...bindings.elements] : []
    })
  // `import { t as translate }` gives `translate` → `t`; without an alias there is no
  // `propertyName`, and the name maps to itself.
  return new Map(specifiers.map(({ name, propertyName }) => [name.text, (propertyName ?? name).text]))
}

function descendants(node: ts.Node): ts.Node[] {
  const nodes = [node]
  // The loop also reaches the nodes that it appends, so the whole tree is covered without
  // recursion. `void` is needed because `forEachChild` stops at the first truthy result, and
  // `push` returns the new length.
  for (const next of nodes) next.forEachChild((child) => void nodes.push(child))
  return nodes
}

/** The values of a literal, or of a choice between literals; undefined for anything else. */
function literals(node: ts.Expression | undefined): string[] | undefined {
  if (!node) return undefined
  if (ts.isStringLiteralLike(node)) return [node.text]
  if (ts.isParenthesizedExpression(node)) return literals(node.expression)
  if (!ts.isConditionalExpression(node)) return undefined
  const [whenTrue, whenFalse] = [literals(node.whenTrue), literals(node.whenFalse)]
  // One branch that is not literal makes the whole choice undefined; `a ? 'Yes' : 'No'` gives both
  // texts.
  return whenTrue && whenFalse && [...whenTrue, ...whenFalse]
}

function categoriesOf(node: ts.Expression | undefined): string[] | undefined {
  return node && /(^|\.)langDomain(\.value|\(\))?$/.test(node.getText()) ? taskCategories : literals(node)
}

/** `state + 'TaskState'` builds a code word; with a blank in its fixed part it is a sentence with a value in it. */
function joinsValueIntoText(key: ts.Expression): boolean {
  const isPlus = ts.isBinaryExpression(key) && key.operatorToken.kind === ts.SyntaxKind.PlusToken
  if (!isPlus && !ts.isTemplateExpression(key)) return false
  return descendants(key).some(
    (node) => (ts.isStringLiteral(node) || ts.isTemplateLiteralToken(node)) && node.text.includes(' '),
  )
}

function isCompared({ parent }: ts.Node): boolean {
  return (
    ts.isCaseClause(parent) ||
    (ts.isBinaryExpression(parent) && /^[=!]==?$/.test(parent.operatorToken.getText()))
  )
}

const messages = {
  text: "The text must be written out. Pass values as replacements, t('Hello %name', 'user', { '%name': name }); write a text that is stored for later as mark(text, category) and show it with tKey.",
  category: 'The category must be written out, or be `langDomain`.',
  unknownCategory: (name: string) => `"${name}" is no category; see tools/texts/categories.ts.`,
  early:
    'This lookup runs only once and would miss a change of language. Move it into the template, a computed or a function, or store mark(text, category) and show it with tKey.',
  compared: 'A translated text must not be compared; compare what it stands for.',
}

function readCall(lookup: string, call: ts.CallExpression, inTemplate: boolean) {
  const [textNode, second, , fourth] = call.arguments
  const texts = literals(textNode)
  // The empty list means that no plural is needed, while undefined means that `tn` has one that is
  // not written out. Only the latter is a fault below.
  const plurals = lookup === 'tn' ? literals(second) : []
  const named = categoriesOf(lookup === 'tn' ? fourth : second)

  const faults = (named ?? []).filter((name) => !categories.includes(name)).map(messages.unknownCategory)
  if (lookup === 'tKey') {
    // `tKey` shows texts that were stored elsewhere, so a variable is fine here and a missing
    // category is no fault.
    if (textNode && joinsValueIntoText(textNode)) faults.push(messages.text)
  } else {
    if (!texts || !plurals) faults.push(messages.text)
    if (!named) faults.push(messages.category)
  }
  if (lookup !== 'mark') {
    if (!inTemplate && !ts.findAncestor(call, ts.isFunctionLike)) faults.push(messages.early)
    if (isCompared(call)) faults.push(messages.compared)
  }

  // Pairs every category with every text. In `tn(a ? 'x' : 'y', 'many', n, 'user')` the second
  // text has no plural at index 1 and takes the one at index 0.
  const keys = (named ?? []).flatMap((category) =>
    (texts ?? []).map((text, index) => ({ category, text, plural: plurals?.[index] ?? plurals?.[0] })),
  )
  return { keys, faults }
}

/** The texts that one source file asks for, and its lookups that break the rules. */
export function extract(file: string, code: string): Extraction {
  const result: Extraction = { keys: [], problems: [] }
  if (!LOOKUP_MODULE.test(code)) return result

  const scripts = scriptsOf(file, code)
  // Imports are pooled over all scripts of the file, so a call in one script is recognised by an
  // import in another.
  const imported = importedNames(scripts)
  for (const { tree, firstLine, inTemplate } of scripts) {
    for (const call of descendants(tree).filter(ts.isCallExpression)) {
      const lookup = ts.isIdentifier(call.expression) && imported.get(call.expression.text)
      if (!lookup || !['t', 'tn', 'mark', 'tKey'].includes(lookup)) continue

      // The tree counts its lines from 0: with `firstLine` 10, a call on the third line of the
      // script is reported at 12.
      const line = firstLine + tree.getLineAndCharacterOfPosition(call.getStart()).line
      const { keys, faults } = readCall(lookup, call, inTemplate)
      result.keys.push(...keys.map((key) => ({ ...key, file, line })))
      result.problems.push(...faults.map((message) => ({ file, line, message })))
    }
  }
  return result
}
