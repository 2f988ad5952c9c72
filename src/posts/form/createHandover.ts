import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { path } from '@/lib/path'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'

/** Lets checklists, task results and tool fields ask for a new handover. */
export function startHandoverIntent(): void {
  quivoraIntent.addListener({
    match: ({ type }) => type === 'create_handover',
    handle({ id, infos }) {
      const zubID = infos.zubID ?? user.get().homezubID
      void router.push({ path: path`/handovers/create/${zubID}`, query: { intentID: id } })
    },
  })
}
