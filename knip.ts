import type { KnipConfig } from 'knip'

// `check:unused` looks twice: at all the code, and with `--production` at what members can reach.

/** Ready for the screen that needs it. Whatever else no screen reaches fails the check, tests and gallery or not. */
const withoutScreen = [
  // The rest of the service's API.
  'src/calendar/calendars/calendarApi.ts',
  'src/core/http/itemBackendCall.ts',
  'src/core/members/role/updateRole.ts',
  'src/core/resources/pmsFields.ts',
  'src/housekeeping/resources/ppmApi.ts',
  // Widgets, which the gallery shows.
  'src/analytics/statistic/generic/Generic{CompareBar,Line}Statistic.vue',
  'src/common/pickers/lists/listSearches.ts',
  'src/common/uploads/{form/OwnTicketForm,pickers/InputFileDrop}.vue',
  'src/core/{images/FitImage,relativeTime/TimeToGo}.vue',
  'src/shell/{members/SecuredAvatar,meta/MetaEditor,reading/ReadStatus,tags/TagCloud}.vue',
  'src/ui/{folding/ShowMore,sizing/GridLayout,slideshow/ImageSlideshow}.vue',
  'src/ui/sizing/{useImageInfo,widthGroup}.ts',
  // Helpers for dates, lists, members and texts.
  'src/core/reference/delayLoader.ts',
  'src/lib/collections/{orderObjectBy,pager}.ts',
  'src/lib/color/colorHelper.ts',
  'src/lib/dates/{calendar,moment,parse,stamps}.ts',
  'src/lib/dom/page.ts',
  'src/shell/groups/groupStyle.ts',
  'src/shell/list/userOrGroupListHelper.ts',
  'src/shell/members/{memberLookup,outsideMembers}.ts',
  'src/shell/recipients/recipientEntry.ts',
  'src/shell/screen/quantities.ts',
  'src/ui/markup/htmlText.ts',
]

const notShipped = [
  'src/**/{*.test,*.gallery,testing}.{ts,vue}',
  'src/**/{gallery,testing}/**',
  'src/app/routes/gallery.routes.ts',
  'src/app/tests/**',
  'src/core/http/fakeServer.ts',
]

/** The exclamation mark has a pattern count with `--production`. */
const inProduction = (patterns: string[]) => patterns.map((pattern) => `${pattern}!`)

const all: KnipConfig = {
  entry: ['src/**/*.gallery.vue', 'src/app/routes/*.routes.ts', 'bench/floor/main.ts'],
  ignoreDependencies: ['@expo-google-fonts/roboto'],
  include: ['files', 'dependencies', 'unlisted', 'unresolved', 'exports', 'types'],
}

const reachable: KnipConfig = {
  entry: inProduction(['src/app/routes/*.routes.ts', ...withoutScreen]),
  project: inProduction(['src/**/*.{ts,vue}', ...notShipped.map((pattern) => `!${pattern}`)]),
  include: ['files', 'exports', 'types'],
  ignoreExportsUsedInFile: true,
}

export default ({ production }: { production?: boolean }) => (production ? reachable : all)
