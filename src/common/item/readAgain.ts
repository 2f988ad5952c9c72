import { WordedFailure } from '@/core/errors/WordedFailure'
import { unlessRefused } from '@/core/http/refusals'
import { t } from '@/i18n/lang'

/** Reads an entry right before a change of it is saved. `isIt` tells it from another one that came in its place. */
export async function readAgain<Entry>(
  reading: Promise<Entry | undefined>,
  isIt: (entry: Entry) => boolean = () => true,
): Promise<Entry> {
  const entry = await unlessRefused(reading)
  if (entry === undefined || !isIt(entry))
    throw new WordedFailure(t('This entry was not found. Maybe it has been moved or deleted.', 'tasks'))
  return entry
}
