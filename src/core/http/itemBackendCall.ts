import { path } from '@/lib/path'
import { ajax } from './ajax'

/** Reads an item of any kind. A poll is read through the item that it belongs to. */
export const itemBackendCall = {
  get<Answer>(type: string, id: number, id2: number): Promise<Answer> {
    const area = type === 'idea' ? 'ideas' : type.replace('/poll', '')
    return ajax<Answer>(path`${area}.json/${id}/${id2}`).get()
  },
}
