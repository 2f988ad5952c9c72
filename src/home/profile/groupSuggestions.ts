/*
 * Suggests groups whose tags occur, regardless of case, in a given text.
 */
import type { GroupRecord } from '@/core/zubs/records'

function tagsOf({ meta }: GroupRecord): string[] {
  try {
    const tags: unknown = JSON.parse(meta?.tagList ?? '[]')
    // Empty tags must go: every text includes the empty string.
    return Array.isArray(tags) ? tags.filter((tag) => typeof tag === 'string').filter(Boolean) : []
  } catch {
    // Unreadable JSON counts as no tags, so the other groups still get their suggestions.
    return []
  }
}

/** The groups not yet chosen that have a tag word occurring in `matchText`. */
export function computeGroupSuggestions(
  groups: readonly GroupRecord[],
  chosen: readonly GroupRecord[],
  matchText: string,
): GroupRecord[] {
  const text = matchText.toLowerCase()
  return groups.filter(
    (group) =>
      group.isPublic !== 2 &&
      !chosen.some(({ ID }) => ID === group.ID) &&
      tagsOf(group).some((tag) => text.includes(tag.toLowerCase())),
  )
}
