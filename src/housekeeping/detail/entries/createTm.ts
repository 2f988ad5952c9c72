import { ConciergeBell, FilePlus, ListTodo, Wrench } from 'lucide'
import { uploads } from '@/common/uploads/uploads'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { mayCreate } from '@/shell/items/mayCreate'
import { locationIDOf } from '../../works/workFacts'
import type { WorkContext } from '../workContext'

/**
 * Opens the form for an entry about the work's unit, and notes the saved entry on the work. The form takes the
 * place of the work's screen, so nothing here may depend on a component.
 */
async function createTm({ work: { value: work }, variant }: WorkContext, kind: string): Promise<void> {
  const type = kind.toUpperCase()
  const { asset } = work.workUnit
  const infos = {
    zubID: work.zubID,
    type,
    subject: { ...work, itemType: 'qvWorkGroup', basicSettingsType: variant.type },
    locationID: locationIDOf(work.workUnit),
    ...(asset && { assetID: asset.ID }),
  }
  const intent = quivoraIntent.create(`create_${kind}`, infos)
  if (!quivoraIntent.handle(intent)) intent.reject('unhandled')

  const result = await intent.promise.catch(() => undefined)
  if (!isRecord(result) || !isRecord(result.event)) return
  await uploads
    .getApi('housekeeping/attachement', { ID: work.ID, poolId: work.attachementPoolID || null })
    .addReference(result.event, `${type}/followUp`, {
      hidden: true,
      directlyAddTo: { type: 'workGroup', ID: work.ID },
    })
    .catch((failure: unknown) => console.error(String(failure)))
}

/** The zub's own kinds, such as complaints or lost property. */
function toolKindsOf(zubID: number) {
  return Object.values(zubs.getTmTools(zubID))
    .filter(({ v2_tasks_type }) => mayCreate(v2_tasks_type, zubID))
    .map(({ v2_tasks_type, titleCreate, titleDetail }) => ({
      kind: `generic_${v2_tasks_type}`,
      label: tKey(titleCreate ?? titleDetail, 'tmTool'),
      icon: FilePlus,
    }))
}

/** The kinds of entry that the work's zub has and the member may create. */
export function followUpActions(context: WorkContext) {
  const { zubID } = context.work.value
  const kinds = [
    { kind: 'repair', products: ['repairTool'], label: t('Report a repair', 'housekeeping'), icon: Wrench },
    {
      kind: 'guest',
      products: ['guestRequest'],
      label: t('New guest request', 'housekeeping'),
      icon: ConciergeBell,
    },
    {
      kind: 'task',
      products: ['tasks2', 'walkthroughs', 'inspections'],
      label: t('New task', 'housekeeping'),
      icon: ListTodo,
    },
  ].filter(({ kind, products }) => context.hasProduct(...products) && mayCreate(kind.toUpperCase(), zubID))
  return [...kinds, ...toolKindsOf(zubID)].map(({ kind, label, icon }) => ({
    kind,
    label,
    icon,
    run: () => createTm(context, kind),
  }))
}
