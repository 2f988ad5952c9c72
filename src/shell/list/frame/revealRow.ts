import { focusRow } from '@/shell/screen/readingPlace'

/** Brings the row that `data-anchor` names into the middle of the view, for whoever comes back to it. */
export function revealRow(root: HTMLElement | null, anchor: string | undefined): void {
  const rows = [...(root?.querySelectorAll<HTMLElement>('[data-anchor]') ?? [])]
  const index = rows.findIndex(({ dataset }) => dataset.anchor === anchor)
  if (index < 0) return
  // The server may say in between that it has gone.
  const near = [rows[index], rows[index + 1], rows[index - 1]]
  const center = () =>
    near.find((row) => row?.isConnected)?.scrollIntoView({ block: 'center', behavior: 'instant' })
  center()
  focusRow(rows[index])
  // Its neighbours get their real heights only once they are in sight.
  requestAnimationFrame(() => requestAnimationFrame(center))
}
