import ts from 'typescript'
import { parse as parseComponent, type SFCTemplateBlock } from 'vue/compiler-sfc'

/** A piece of code in a source file: a whole module, a component's script, or one expression of its template. */
export interface Script {
  tree: ts.SourceFile
  /** The line of the file on which the piece begins. */
  firstLine: number
  inTemplate: boolean
}

type TemplateNode = NonNullable<SFCTemplateBlock['ast']>['children'][number]

function script(code: string, firstLine: number, inTemplate = false): Script {
  return { tree: ts.createSourceFile('script.ts', code, ts.ScriptTarget.Latest, true), firstLine, inTemplate }
}

function expressionsOf(node: TemplateNode): Script[] {
  const found = []
  if ('props' in node) found.push(...node.props.map((prop) => ('exp' in prop ? prop.exp : undefined)))
  if ('content' in node && typeof node.content === 'object') found.push(node.content)

  const own = found.flatMap((expression) =>
    expression && 'content' in expression && typeof expression.content === 'string'
      ? [script(`(${expression.content})`, expression.loc.start.line, true)]
      : [],
  )
  return 'props' in node ? [...own, ...node.children.flatMap(expressionsOf)] : own
}

export function scriptsOf(file: string, code: string): Script[] {
  if (!file.endsWith('.vue')) return [script(code, 1)]

  // Without `prefixIdentifiers`, Vue leaves the template's expressions unparsed.
  const { descriptor } = parseComponent(code, {
    filename: file,
    sourceMap: false,
    templateParseOptions: { prefixIdentifiers: false },
  })
  const blocks = [descriptor.script, descriptor.scriptSetup].filter((block) => block !== null)
  return [
    ...blocks.map((block) => script(block.content, block.loc.start.line)),
    ...(descriptor.template?.ast?.children.flatMap(expressionsOf) ?? []),
  ]
}
