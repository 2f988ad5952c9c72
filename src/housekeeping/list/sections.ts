import type { WorkGroupRecord } from '../works/workRecords'

export interface SectionRule {
  /** Work with the same subject and member forms a section. */
  subjectOf: (work: WorkGroupRecord) => string
  titleOf: (work: WorkGroupRecord) => string
}

export interface WorkSection {
  id: string
  text: string
  subject: string
  userID: number
  works: WorkGroupRecord[]
}

const compareTexts = (a: string, b: string) => Number(a > b) - Number(a < b)

/** Assigned work comes before that of nobody. Within a section the server's order holds. */
export function sectionsOf(works: readonly WorkGroupRecord[], rule: SectionRule): WorkSection[] {
  const sections = new Map<string, WorkSection>()
  for (const work of works) {
    const { userID, zubID } = work
    const subject = rule.subjectOf(work)
    const id = `${zubID}_${userID}_${subject}`
    const section = sections.get(id) ?? { id, text: rule.titleOf(work), subject, userID, works: [] }
    section.works.push(work)
    sections.set(id, section)
  }
  return [...sections.values()].sort(
    (a, b) => compareTexts(String(b.userID), String(a.userID)) || compareTexts(a.subject, b.subject),
  )
}

/** The member's work that is under way, else the first of theirs that can be begun. */
export function nextWorkOf(works: readonly WorkGroupRecord[], userID: number): WorkGroupRecord | undefined {
  const firstIn = (...statuses: string[]) =>
    works.find((work) => work.userID === userID && statuses.includes(work.workStatus))
  return firstIn('in_progress') ?? firstIn('paused') ?? firstIn('rework', 'open')
}
