/*
 * Reads and writes a member's e-mail settings, translating between the server's format and the one
 * used by the page. Reading turns loose flags into booleans and separates the general options from
 * the areas; writing maps names and fields back to what each request expects.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { isRecord, toFlag, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import { areaKeyOf } from './emailRules'

/** A moment whose time of day is 08:00 UTC. */
const DEFAULT_SUMMARY_TIME = 8_668_800

export interface EmailOptions {
  newsletter: boolean
  plainText: boolean
  dailySummary: boolean
  /** Unix seconds; only the time of day counts. */
  summaryTime: number | null
}

export interface EmailSettings {
  email: string
  options: EmailOptions
  /** The switches of each area, by the area's name. */
  areas: Record<string, Record<string, boolean>>
}

/**
 * Besides the known keys, each further key of eMailSettings may be an area with its switches,
 * hence the index signature with unknown values.
 */
export interface WireEmailSettings {
  eMail?: string | null
  eMailSettings?: {
    newsletter?: WireFlag
    htmlFormat?: WireFlag
    dailySummary?: { active?: WireFlag; time?: WireNumber | null } | null
    [area: string]: unknown
  } | null
}

function toSettings({ eMail, eMailSettings }: WireEmailSettings): EmailSettings {
  // Whatever remains after the three general options is treated as an area, and entries that
  // aren't records are dropped below.
  const { newsletter, htmlFormat, dailySummary, ...areas } = eMailSettings ?? {}
  const toSwitches = (area: object) =>
    Object.fromEntries(Object.entries(area).map(([key, value]) => [key, toFlag(value)]))
  // The server stores whether HTML is wanted and the page asks for plain text, so that flag is
  // inverted. A summary time that is missing or zero becomes the default.
  return {
    email: eMail ?? '',
    options: {
      newsletter: toFlag(newsletter),
      plainText: !toFlag(htmlFormat),
      dailySummary: toFlag(dailySummary?.active),
      summaryTime: toNumber(dailySummary?.time) || DEFAULT_SUMMARY_TIME,
    },
    areas: Object.fromEntries(
      Object.entries(areas).flatMap(([name, area]) => (isRecord(area) ? [[name, toSwitches(area)]] : [])),
    ),
  }
}

const write = (path: string, body: object) => ajax(path).post(body).then(ensureNotRefused)

export const emailSettingsApi = {
  read: () =>
    ajax<WireEmailSettings>('pushService/getEmailSettings')
      .post()
      .then((answer) => toSettings(ensureHolds(answer, 'eMailSettings'))),
  changeEmail: (userID: number, email: string) => write('user/changeEmail', { userID, email }),
  // Takes the area under the name used in the answers and translates it, so Tasks goes out as
  // task2 and an unlisted News as news.
  setSwitch: (area: string, key2: string, active: boolean) =>
    write('user/setSingleEmailSetting', { key1: areaKeyOf(area), key2, active }),
  // Sends the four options together, so the caller has to pass the full set and not just the
  // changed one.
  setOptions: (options: EmailOptions) =>
    write('user/setOtherEmailSettings', {
      subscribeNewsletter: options.newsletter,
      sendNoHTML: options.plainText,
      sendDailySummary: options.dailySummary,
      dailySummaryTime: options.summaryTime,
    }),
}
