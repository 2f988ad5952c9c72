import { useLoad, type Load } from '@/core/http/useLoad'
import { useRefresh } from '@/shell/screen/useRefresh'

/**
 * The load of every statistic module. It reads anew when what `request` gives has changed, and the newest request
 * wins, so that no figures stand under a period that they are not of. `request` gives nothing for what cannot be
 * counted, such as a tool that the zub does not have.
 *
 *     const load = useStatistic(() => ({ type: 'REPAIR', zubID }), (body) => ajax<Answer>(…).post(body).then(toFigures))
 */
export function useStatistic<Request extends object, Figures>(
  request: () => Request | undefined,
  read: (request: Request) => Promise<Figures>,
): Load<Figures | undefined> {
  const load = useLoad(
    async () => {
      const current = request()
      return current && read(current)
    },
    () => JSON.stringify(request()),
  )
  useRefresh(load.reload)
  return load
}
