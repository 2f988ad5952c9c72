export interface InsertionTarget {
  insertHtml(html: string): void
}

let activeEditor: InsertionTarget | undefined

export function activate(editor: InsertionTarget): void {
  activeEditor = editor
}

export function release(editor: InsertionTarget): void {
  if (activeEditor === editor) activeEditor = undefined
}

/**
 * Inserts at the caret of the editor that was used last. What arrives late, such as an upload, goes through its own
 * editor's `insertHtml`: the member may have moved on to another by then.
 */
export function insertHtml(html: string): true {
  activeEditor?.insertHtml(html)
  return true
}
