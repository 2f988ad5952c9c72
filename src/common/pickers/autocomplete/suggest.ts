import type { TreeInputValue, TreeNode } from '@/core/reference/tree'
import { foldText } from '@/lib/collections/foldText'

interface Named {
  name: string
}

/** Every node below the parent, depth first, named by its path. */
export function treeEntries(parent: TreeNode, above: string[] = []): TreeInputValue[] {
  return parent.children.flatMap((node) => {
    const path = [...above, node.name]
    const entry: TreeInputValue = {
      ID: node.ID,
      type: 'category',
      name: path.join(' > '),
      shortName: node.name,
    }
    return [entry, ...treeEntries(node, path)]
  })
}

/** The candidates whose name contains the text, earliest place first. A tree entry may have its words apart. */
export function suggest<Entry extends Named>(candidates: readonly Entry[], text: string): Entry[] {
  const query = foldText(text)
  const words = query.split(' ')
  const found: { entry: Entry; place: number }[] = []

  for (const entry of candidates) {
    const name = foldText(entry.name)
    const place = name.indexOf(query)
    const hasAllWords = () => 'shortName' in entry && words.every((word) => name.includes(word))
    if (place >= 0 || hasAllWords()) found.push({ entry, place })
  }

  return found.sort((a, b) => a.place - b.place).map(({ entry }) => entry)
}
