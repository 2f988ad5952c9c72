/*
 * Offers the kinds of entry that can be made from a work, and opens the form for the one tapped.
 * Three fixed kinds are joined with those of the zub's tools, and each action leads to `createTm`,
 * which fills in the form. Saving is left to the form.
 */
import { ConciergeBell, FilePlus, ListTodo, Wrench } from 'lucide'
import type { FollowUpOrigin } from '@/common/uploads/followUp'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { mayCreate } from '@/shell/items/mayCreate'
import { locationIDOf } from '../../works/workFacts'
import type { WorkContext } from '../workContext'

/** Opens the form for an entry about the work's unit. The saved entry is noted on the work. */
function createTm({ work: { value: work }, variant }: WorkContext, kind: string): void {
  // The kind "repair" gives the type "REPAIR" here and the intent "create_repair" below.
  const type = kind.toUpperCase()
  const { asset } = work.workUnit
  const followUpOf: FollowUpOrigin = {
    area: 'housekeeping',
    type: 'workGroup',
    key: { ID: work.ID },
    poolId: work.attachementPoolID || null,
    entryType: type,
  }
  // `subject` is a shallow copy of the work with two fields set on top. `assetID` is left out
  // altogether if the unit has no asset.
  const infos = {
    zubID: work.zubID,
    type,
    subject: { ...work, itemType: 'qvWorkGroup', basicSettingsType: variant.type },
    locationID: locationIDOf(work.workUnit),
    ...(asset && { assetID: asset.ID }),
    followUpOf,
  }
  quivoraIntent.handle(quivoraIntent.create(`create_${kind}`, infos))
}

/** The zub's own kinds, such as complaints or lost property. */
function toolKindsOf(zubID: number) {
  // The right is asked for the bare type; the prefix "generic_" is added only afterwards, for the
  // intent.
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
  // The tools' kinds come last and were filtered by right alone, not by product.
  return [...kinds, ...toolKindsOf(zubID)].map(({ kind, label, icon }) => ({
    kind,
    label,
    icon,
    // The work is read from the context at the tap, so the form gets it as last loaded, although
    // the list of kinds was made earlier.
    run: () => createTm(context, kind),
  }))
}
