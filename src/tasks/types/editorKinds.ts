/*
 * Describes, as one EditorKind record, what the shared type editor needs to work on a given tree:
 * where to read it, which endpoints to write to, who may edit and which texts to show. Two
 * factories give the built-in repair and guest request kinds, and a third builds a kind for a tree
 * of a task tool. The access helpers at the end take a finished kind, ask its accessIn about the
 * user's zubs and read the roots from its tree.
 */
import { areaLocks } from '@/core/members/role/areaLocks'
import type { TypeNodeRecord } from '@/core/reference/typeNode'
import { guestRequestTypes, repairType, type defineTypeTree } from '@/core/reference/typeTrees'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { TmToolTree } from '@/core/zubs/tmTools'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import type { WireField } from '../fields/fieldRecord'
import { tmToolType } from './tmToolType'

/** All that makes the editor of one type tree differ from the others. */
export interface EditorKind {
  /**
   * Roots are read with get(), and the tree is reloaded with refresh() after a save or deletion.
   */
  tree: ReturnType<typeof defineTypeTree>
  /** The stem of the endpoints. */
  base: string
  /** Set for a tool's tree, whose types have fields in place of a default text and a data type. */
  toolTree?: { key: string; fieldsIn: (zubID: number) => WireField[] }
  langDomain: 'repairs' | 'guestRequests' | 'tmTool'
  /** The product that a zub needs, and the rights area in which it grants editing. */
  accessIn: (zubID: number) => { productName: string; accessedType: string } | undefined
  recipientSearch: { exclusionCriteria: string[]; withEmptyGroups: boolean }
  texts: Record<
    | 'modalHeader'
    | 'deleteModalHeadline'
    | 'optionAcception'
    | 'optionEvaluation'
    | 'optionResult'
    | 'sendEscalation',
    string
  >
}

/**
 * A function rather than a constant, so t() runs when a kind is asked for and not while the module
 * loads.
 */
export const repairEditor = (): EditorKind => ({
  tree: repairType,
  base: 'repairTypes',
  langDomain: 'repairs',
  // The same answer for every zub; whether the zub has the product is checked in editableZubIDs.
  accessIn: () => ({ productName: 'repairTool', accessedType: 'repair' }),
  recipientSearch: { exclusionCriteria: [areaLocks.repairTool], withEmptyGroups: true },
  texts: {
    modalHeader: t('Manage repair types', 'repairs'),
    deleteModalHeadline: t('Delete repair type', 'repairs'),
    optionAcception: t('Recipients have to accept repair actively.', 'repairs'),
    optionEvaluation: t('The repair has to be acknowledged by me.', 'repairs'),
    optionResult: t('A result has to be submitted.', 'repairs'),
    sendEscalation: t('Send escalation notification when repair is undone', 'repairs'),
  },
})

export const guestEditor = (): EditorKind => ({
  tree: guestRequestTypes,
  base: 'guestRequestTypes',
  langDomain: 'guestRequests',
  accessIn: () => ({ productName: 'guestRequest', accessedType: 'guest' }),
  recipientSearch: { exclusionCriteria: [areaLocks.guestRequest], withEmptyGroups: true },
  texts: {
    modalHeader: t('Manage guest request types', 'guestRequests'),
    deleteModalHeadline: t('Delete guest request type', 'guestRequests'),
    optionAcception: t('Recipients have to accept guest request actively', 'guestRequests'),
    optionEvaluation: t('The guest request has to be acknowledged by me', 'guestRequests'),
    optionResult: t('A result has to be submitted', 'guestRequests'),
    sendEscalation: t('Send escalation notification when guest request is undone', 'guestRequests'),
  },
})

/**
 * `toolKey` finds the tool within a zub, while `key` picks one of that tool's trees. Loading and
 * saving go by `key` alone.
 */
export function toolEditor(toolKey: string, { key, manageLabel, optionEvaluation }: TmToolTree): EditorKind {
  // Looked up anew on each call, since a zub may lack the tool. The record found also serves as
  // the answer of accessIn, so it has to carry productName and accessedType.
  const toolIn = (zubID: number) => zubs.getTmToolByKey(toolKey, zubID)
  return {
    tree: tmToolType.forKey(key),
    base: 'tmToolTypes',
    toolTree: {
      key,
      // Without the tool, the tree or its fields in that zub the list is empty, and a draft then
      // has no field settings.
      fieldsIn: (zubID) => toolIn(zubID)?.trees?.find((tree) => tree.key === key)?.additionalFields ?? [],
    },
    langDomain: 'tmTool',
    accessIn: toolIn,
    recipientSearch: { exclusionCriteria: [areaLocks.taskTools], withEmptyGroups: false },
    texts: {
      modalHeader: manageLabel ? tKey(manageLabel, 'tmTool') : t('Manage types', 'tmTool'),
      deleteModalHeadline: t('Delete type', 'complaint'),
      optionAcception: t('Recipients have to accept new entries actively.', 'tmTool'),
      optionEvaluation:
        typeof optionEvaluation === 'string' && optionEvaluation
          ? tKey(optionEvaluation, 'tmTool')
          : t('Entry has to be acknowledged by creator.', 'tmTool'),
      optionResult: t('A result has to be submitted.', 'tmTool'),
      sendEscalation: t('Send escalation notification when not completed', 'tmTool'),
    },
  }
}

/** The zubs whose tree the member may edit. */
export function editableZubIDs({ accessIn }: EditorKind): number[] {
  return user.getSortedZubs().flatMap(({ ID, products }) => {
    // Undefined for a tool that the zub lacks, which ends the check below before products or
    // rights are read.
    const access = accessIn(ID)
    const mayEdit =
      access &&
      products.includes(access.productName) &&
      rights.hasAccess(ID, access.accessedType, 'editCategoryTree')
    // flatMap drops the empty list: with zubs 3, 5 and 8 and the right missing in 5, the result is
    // [3, 8], still in sorted order.
    return mayEdit ? ID : []
  })
}

/**
 * A zub without a root at the moment is skipped, so the result can be shorter than editableZubIDs
 * and must not be matched to it by index.
 */
export function editableRoots(kind: EditorKind): TypeNodeRecord[] {
  return editableZubIDs(kind).flatMap((ID) => kind.tree.get(ID) ?? [])
}
