/*
 * Searches members and groups, and derives notes, counts and substitute proposals from the current
 * selection. Focusing the input asks `loadIndex` for an index, which is stored only if it is a
 * different object. Results carry just a ref; records and looks are fetched from the zubs and the
 * member cache when needed. Proposals come from the selected members, less those the member has
 * dealt with, who are remembered by ref.
 */
import { shallowReactive } from 'vue'
import { userService } from '@/core/members/userService'
import { absenceInfo } from '@/core/reference/absenceInfo'
import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { getIsExternal } from '@/shell/members/outsideMembers'
import { withAdded, type ResultLook, type SearchResult, type SheetConfig } from '../frame/picker'
import { SearchApi } from '../frame/SearchApi'
import type { Searchable } from '../frame/TextIndex'
import { getCachedUser } from './memberCache'
import { openRecipientSheet } from './openRecipientSheet'
import { groupLook, memberLook } from './recipientLook'
import { idsOf, parseRecipient, recipientResult, type Recipient } from './recipientRef'
import { countExternalIn, getInfo, proposalFor, type SubstituteProposal } from './selectionFacts'

/** A picker of members and groups. Its notes, counts and proposals follow from `list`. */
export class RecipientSearch extends SearchApi<Recipient> {
  /**
   * Phase and index are kept apart: a failed reload changes the phase but leaves the earlier index
   * in place.
   */
  readonly loaded = shallowReactive<{ index?: Searchable; phase?: 'loading' | 'done' | 'failed' }>({})
  exclusionCriteria: readonly string[] = []
  hideExternalUserHint = false
  zeroGroupMembersHint = false
  /** Looked up before the zubs' own groups. */
  customGroups: Readonly<Record<number, GroupRecord>> = {}
  /** The absent members whose substitutes are not proposed again. */
  readonly standInIgnored = shallowReactive(new Set<string>())
  /**
   * Runs after each `setIndex`, so it can rely on `index` being there. It must be assigned before
   * the index arrives to be called for it.
   */
  onIndexInit?: () => void

  constructor(readonly loadIndex: () => Promise<Searchable>) {
    super()
    absenceInfo.refreshIfStale()
  }

  get headline(): string {
    return t('Find recipients', 'mobileApp')
  }

  get index(): Searchable | undefined {
    return this.loaded.index
  }

  get isLoadingIndex(): boolean {
    // While an earlier index is at hand, a reload does not count as loading, so reopening the
    // picker shows no waiting state.
    return this.loaded.phase === 'loading' && !this.index
  }

  get hasFailed(): boolean {
    return this.loaded.phase === 'failed'
  }

  override async onFocusInput(): Promise<void> {
    this.loaded.phase = 'loading'
    try {
      const index = await this.loadIndex()
      this.loaded.phase = 'done'
      // A shared index comes back as the same object on later openings. Comparing by identity
      // keeps `onIndexInit` from running again for it.
      if (index !== this.index) this.setIndex(index)
    } catch {
      this.loaded.phase = 'failed'
    }
  }

  /** Here 0 means no limit, like -1. */
  override max(count: number): this {
    // `||` turns 0 into -1 and passes 5 on as 5.
    return super.max(count || -1)
  }

  setIndex(index: Searchable): void {
    this.loaded.index = index
    this.onIndexInit?.()
  }

  getGroup(groupID: number): GroupRecord | undefined {
    return this.customGroups[groupID] ?? zubs.getGroup(groupID)
  }

  modelToResult(record: Recipient): SearchResult {
    return recipientResult(record)
  }

  /**
   * Null if the ref cannot be read or no record is known for it.
   */
  resultToModel(result: SearchResult): Recipient | null {
    const parsed = parseRecipient(result)
    if (parsed?.type !== 'user') return (parsed && this.getGroup(parsed.ID)) ?? null
    const [entry, cached] = [zubs.getUser(parsed.ID), getCachedUser(parsed.ID)]
    // A dummy entry is overlaid with the cached record, whose values win, while fields that only
    // the entry has remain. A full entry is used as it is, and the cache alone serves members whom
    // the zubs lack.
    return entry?.isDummy && cached ? { ...entry, ...cached } : (entry ?? cached ?? null)
  }

  lookOf(result: SearchResult): ResultLook {
    const parsed = parseRecipient(result)
    // A ref that cannot be read also lands in `groupLook`, with no group, and is shown as an
    // unknown group.
    return parsed?.type === 'user' ? memberLook(parsed.ID) : groupLook(parsed && this.getGroup(parsed.ID))
  }

  /** Leaves out the service's own staff, and members who cannot be loaded. */
  override async selectable(shown: readonly SearchResult[]): Promise<readonly SearchResult[]> {
    // `allSettled` keeps one failed load from rejecting the whole selection. The answer holds the
    // groups first and then the members, whatever their order in `shown`.
    const members = await Promise.allSettled(idsOf(shown, 'user').map((ID) => userService.getUser(ID)))
    return [
      ...shown.filter((result) => parseRecipient(result)?.type === 'group'),
      ...members.flatMap((load) =>
        load.status === 'fulfilled' && !load.value.support ? recipientResult(load.value) : [],
      ),
    ]
  }

  get selectedGroups(): GroupRecord[] {
    // An ID without a known group is dropped, so the counts based on this getter pass over it.
    return idsOf(this.list, 'group').flatMap((ID) => this.getGroup(ID) ?? [])
  }

  /** The absence notes of the selected members. */
  get infos(): { text: string }[] {
    return idsOf(this.list, 'user')
      .map((ID) => ({ text: getInfo(ID) }))
      .filter(({ text }) => text)
  }

  get externalUsersSelected(): number {
    // Members chosen by name are the starting sum: two external ones and a group that counts three
    // give 5.
    const named = idsOf(this.list, 'user').filter((ID) => getIsExternal(ID)).length
    return this.selectedGroups.reduce(
      (sum, group) => sum + countExternalIn(group, this.exclusionCriteria),
      named,
    )
  }

  get zeroMembersGroupSelected(): number {
    return this.selectedGroups.filter(({ userCount }) => userCount === 0).length
  }

  get standInUserOrGroup(): SubstituteProposal[] {
    // The set of ignored members is reactive, so a proposal disappears as soon as its member is
    // added there.
    return idsOf(this.list, 'user')
      .flatMap((ID) => proposalFor(ID) ?? [])
      .filter(({ userID }) => !this.standInIgnored.has(userID.ref))
  }

  /** Adds the substitutes beside the absent member, whatever the maximum. */
  swapStandIn({ userID, listTobeAdd }: SubstituteProposal): void {
    this.choose(withAdded(this.list, listTobeAdd))
    // The absent member stays selected, so without this the same proposal would come up again.
    this.removeStandInWarning(userID)
  }

  removeStandInWarning(member: SearchResult): void {
    this.standInIgnored.add(member.ref)
  }

  /**
   * Overridden so that code which knows only the general picker method also gets the recipient
   * sheet.
   */
  override showAllModal(config: SheetConfig = {}): Promise<SearchResult[] | undefined> {
    return this.showAllRecipientsModal(config)
  }

  showAllRecipientsModal(config: SheetConfig = {}): Promise<SearchResult[] | undefined> {
    return openRecipientSheet(this, config)
  }
}
