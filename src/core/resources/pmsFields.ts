import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { createEventBus } from '@/lib/eventBus'

type Params = Record<string, string | number>

interface PmsEvents<Answer> {
  pmsFieldsLoaded: [info: Answer]
  pmsFieldUpdated: [info: Answer]
}

/** The mappings between the service's fields and those of a hotel's property management system. */
export const pmsFields = {
  /** `params` go with every request. A request that fails or is refused rejects and raises no event. */
  getApi<Answer extends { success?: boolean }>(apiBase: string, { params }: { params?: Params } = {}) {
    const bus = createEventBus<PmsEvents<Answer>>()
    return {
      apiBase,
      $on: <Type extends keyof PmsEvents<Answer>>(
        type: Type,
        fn: (...args: PmsEvents<Answer>[Type]) => void,
      ) => bus.on(type, fn),

      async getPmsFields(moreParams?: Params): Promise<Answer> {
        const answer = await ajax<Answer>(apiBase, { params: { ...params, ...moreParams } }).get()
        ensureSuccess(answer)
        bus.emit('pmsFieldsLoaded', answer)
        return answer
      },

      async updatePmsField(data: Record<string, unknown>): Promise<Answer> {
        const answer = await ajax<Answer>(apiBase, { params }).put(data)
        ensureSuccess(answer)
        bus.emit('pmsFieldUpdated', answer)
        return answer
      },
    }
  },
}
