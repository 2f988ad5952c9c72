import { computed } from 'vue'
import { useLoadOnce } from '@/core/http/useLoad'
import { reportApi } from './reportApi'

/** The kinds of report that there are. Their names are missing until they have loaded, and after a failure. */
export function useReportTypes() {
  const load = useLoadOnce(() => reportApi.reportTypesList())
  const byKey = computed(() => new Map(load.data.value?.map((type) => [type.key, type])))
  return {
    load,
    typeOf: (key: string) => byKey.value.get(key),
    captionOf: (key: string): string => byKey.value.get(key)?.caption ?? '',
  }
}
