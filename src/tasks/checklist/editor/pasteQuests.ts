/*
 * Turns pasted content into lines and spreads them over the quests of a checklist. Markup is split
 * at its structure first and cleaned piece by piece afterwards, while plain text is only split and
 * escaped. Both paths end in trimmed markup without empty lines, which is what the spreading step
 * takes as its input.
 */
import { processMsoPaste, processPaste } from '@/common/editor/paste/cleaning'
import { escapehtml } from '@/lib/text'
import { htmlOf } from '@/ui/markup/editable'
import { parseInert } from '@/ui/markup/inert'
import { sanitizeHtml } from '@/ui/markup/sanitize'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { isCheckpoint } from '../engine/order'
import { hasText } from '../engine/validation'
import type { QuestRecord, ResponseKind } from '../records'

export interface PastedLine {
  /** Clean and safe markup. */
  html: string
  /** Known only for a checklist that was copied from its view. */
  kind?: ResponseKind
}

/**
 * Undefined means that the text sits outside a table row, so its kind is unknown; 'none' means
 * that its row has no response field.
 */
function kindInRow(text: HTMLElement): ResponseKind | undefined {
  const row = text.closest('tr')
  if (!row) return undefined
  const field = row.querySelector('.response-input')
  if (!field) return 'none'
  return field.matches('[required]') || field.querySelector('[required]') ? 'required' : 'optional'
}

function splitMarkup(html: string): PastedLine[] {
  const body = parseInert(html)
  const all = (selector: string) => [...body.querySelectorAll<HTMLElement>(selector)]

  const copied = all('.quest-text').map((text) => ({ html: htmlOf(text), kind: kindInRow(text) }))
  // Kinds count only if every copied quest has one. If one of three texts sits outside a row, the
  // kinds of the other two are dropped as well.
  if (copied.length) return copied.every(({ kind }) => kind) ? copied : copied.map(({ html }) => ({ html }))

  const cells = all('tr > :is(td, th):first-child')
  const parts = cells.length ? cells : all('li')
  return parts.length ? parts.map((part) => ({ html: htmlOf(part) })) : [{ html }]
}

/** One line per copied quest, table row, list item or line of plain text. */
export function pastedLines(html: string, text: string): PastedLine[] {
  // "Milk | Eggs" becomes two lines. A break of \r\n leaves an empty piece between its two
  // characters, which the filter at the end drops.
  const lines: PastedLine[] = html
    ? splitMarkup(html).map((line) => ({
        ...line,
        html: sanitizeHtml(processPaste(processMsoPaste(line.html))),
      }))
    : text.split(/[\n\r|]/).map((line) => ({ html: escapehtml(line) }))
  return lines.map((line) => ({ ...line, html: line.html.trim() })).filter((line) => line.html)
}

/** Spreads lines over the list, from the quest that they were pasted into. `insertHtml` writes at its caret. */
export function pasteQuests(
  api: ChecklistApi,
  target: QuestRecord,
  lines: readonly PastedLine[],
  insertHtml: (html: string) => void,
): void {
  const { quests } = api.checklist
  const rest = [...lines]
  let position = quests.indexOf(target)

  const takeKind = (quest: QuestRecord, kind?: ResponseKind) => {
    if (kind && quest.questType === 'quest') quest.response = kind
  }

  // Several lines do not go into a quest that has text: all of them stay in `rest`. A single line
  // goes in at the caret, whatever is there already.
  const first = !hasText(target) || lines.length === 1 ? rest.shift() : undefined
  if (first) {
    insertHtml(first.html)
    takeKind(target, first.kind)
    position++
  }

  for (const { html, kind } of rest) {
    const quest = quests[position]
    if (quest && !hasText(quest) && !isCheckpoint(quest)) {
      quest.quest = html
      takeKind(quest, kind)
    } else {
      api.addQuest(html, kind ?? target.response, quest, target.questType)
      position++
    }
  }
}
