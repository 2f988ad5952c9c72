import { isRecord } from '@/lib/wire'

/** An item with its type and further fields, or an action that the server resolves to one. */
export type PushTarget = { item: Record<string, unknown> } | { actionID: string | number }

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** What a tapped push leads to; null when it names nothing. */
export function pushTarget(push: unknown): PushTarget | null {
  const sent = isRecord(push) ? push.additionalData : null
  const data = typeof sent === 'string' ? parse(sent) : sent
  if (!isRecord(data)) return null
  if (data.itemID) return { item: data }
  const { actionID } = data
  return actionID && (typeof actionID === 'string' || typeof actionID === 'number') ? { actionID } : null
}
