/*
 * Pins down the requests that the API modules send, so that a changed method, path or body is
 * noticed. Each row of the first table names the expected request, the call that has to cause it
 * and, for some, the body. The test puts a fake server in place, runs the call and compares what
 * the server has recorded. The second table looks at the answer instead: a deletion has to reject
 * when the server replies with `success: false`. In both, the fake server must be there before the
 * call, since the call is what sends.
 */
import { expect, it } from 'vitest'
import { assetTypeCustomFieldsApi as fieldsOfType, assetTypesApi } from '@/assets/types/assetTypesApi'
import { customFieldsApi } from '@/assets/types/customFieldsApi'
import { calendarApi } from '@/calendar/calendars/calendarApi'
import { fakeServer } from '@/core/http/fakeServer'
import { languageChoice } from '@/core/language/languageChoice'
import { feedbackApi } from '@/home/feedback/feedbackApi'
import { minibarApi } from '@/housekeeping/minibar/minibarApi'
import { hskApi } from '@/housekeeping/resources/hskApi'
import { ppmApi } from '@/housekeeping/resources/ppmApi'
import { notificationsApi } from '@/shell/notifications/notificationsApi'

/**
 * One object serves as the argument and as the expected body, so its row holds that the settings
 * travel as they are, with no field renamed or wrapped. `pushTimer` has to arrive as null:
 * `toEqual` overlooks a property that is undefined, but not a null that has gone missing.
 */
const settings = {
  subscribeNewsletter: 1,
  sendDailySummary: 0,
  dailySummaryTime: '08:00',
  sendNoHTML: 0,
  emailSwitch: 1,
  emailSettings: {},
  pushSwitch: 1,
  pushTimer: null,
  pushSettings: {},
}
/**
 * Shared by the rows that create and edit an article. Both expect exactly this body, so when
 * editing article 5 the number belongs in the path and not in the body.
 */
const article = { title: 'Cola', price: 3, commodityID: 4 }

/** What the service offers for work that is done at a desk. No screen of the phone sends these. */
it.each<[request: string, send: () => Promise<unknown>, body?: unknown]>([
  ['PATCH assetTypes/3/', () => assetTypesApi.updateAssetType(3, {}), { assetTypeData: {}, parentID: null }],
  ['DELETE assetTypes/3/?cascadeCustomFields=false', () => assetTypesApi.deleteAssetTypeWithFields(3)],
  ['GET assetTypes/3/customFields/8/', () => fieldsOfType.getAssetTypeCustomField(3, 8)],
  ['POST assetTypes/3/customFields/', () => fieldsOfType.createAssetTypeCustomField(3, {})],
  ['DELETE assetTypes/3/customFields/8/', () => fieldsOfType.deleteAssetTypeCustomField(3, 8)],
  ['PUT assetTypes/3/customFields/sync/', () => fieldsOfType.syncAssetTypeCustomFields(3, [])],
  ['GET customFields/8/', () => customFieldsApi.getCustomField(8)],
  ['POST customFields/', () => customFieldsApi.createCustomField({}, 'asset')],
  ['PATCH customFields/8/', () => customFieldsApi.updateCustomField(8, {}), { customFieldData: {} }],
  ['DELETE customFields/8/', () => customFieldsApi.deleteCustomFiled(8)],

  ['GET calendar/editable', () => calendarApi.getEditableCalendars()],
  ['GET calendar/4/iCalImports', () => calendarApi.getICalImports(4)],
  ['POST calendar/4/iCalImports/file', () => calendarApi.importICalFile(4, new File([''], 'rota.ics'), true)],
  ['POST calendar/4/iCalImports/9/retry', () => calendarApi.retryImportICalFile(4, 9)],
  ['DELETE calendar/4/iCalImports/9', () => calendarApi.deleteICalImport(4, 9)],

  ['GET minibar/listTypes', () => minibarApi.listTypes()],
  ['GET minibar/listArticles', () => minibarApi.listArticles()],
  ['GET minibar/roomsWithMinibar', () => minibarApi.roomsWithMinibar()],
  ['POST minibar/type/create', () => minibarApi.createMinibarType({ title: 'Suite' }), { title: 'Suite' }],
  ['POST minibar/editType/3', () => minibarApi.editMinibarType(3, { title: 'Suite' }), { title: 'Suite' }],
  ['POST minibar/typeInfo/3', () => minibarApi.minibarTypeInfo(3)],
  ['POST minibar/createArticle', () => minibarApi.createMinibarArticle(article), article],
  ['POST minibar/editArticle/5', () => minibarApi.editMinibarArticle(5, article), article],
  ['POST minibar/minibarType/3/addArticle', () => minibarApi.addArticleToMinibar({ typeID: 3 })],
  ['POST minibar/minibarType/3/updateArticleCount', () => minibarApi.updateArticleCount({ typeID: 3 })],
  ['POST minibar/minibarType/3/removeArticle', () => minibarApi.removeArticleToMinibar({ typeID: 3 })],
  ['POST minibar/saveMinibarType', () => minibarApi.updateTypeLinkedArticles({ typeID: 3 }), { typeID: 3 }],
  ['POST minibar/deleteType/3', () => minibarApi.deleteType(3)],
  ['POST minibar/deleteArticle/5', () => minibarApi.deleteArticle(5)],
  ['POST minibar/createCharge', () => minibarApi.createCharge({ unitID: 1 }), { unitID: 1 }],
  ['POST minibar/listCommodities', () => minibarApi.listCommodities()],
  ['POST minibar/consumptionExport', () => minibarApi.consumptionExport({ zubID: 1 }), { zubID: 1 }],

  ['POST housekeeping/abilities.json', () => hskApi.getAbilities(1).result, { zubID: 1 }],
  ['GET work-units?zubID=1', () => hskApi.getWorkUnits(1).result],
  ['POST housekeeping/workSections.json', () => hskApi.getWorkSections(1).result, { zubID: 1 }],
  ['GET ppm/workSchedule?startDay=1&endDay=2&zubID=5', () => ppmApi.getWorkSchedule('1', '2', 5)],
  ['POST ppm/setting-groups', () => ppmApi.createSettingGroup({ name: 'Boilers' }), { name: 'Boilers' }],
  ['PATCH ppm/setting-groups/3', () => ppmApi.updateSettingGroup(3, { name: 'Lifts' }), { name: 'Lifts' }],
  ['DELETE ppm/setting-groups/3', () => ppmApi.deleteSettingGroup(3)],

  ['GET user/getNotificationSettings.json', () => notificationsApi.getNotificationSettings()],
  ['POST user/setNotificationSettings', () => notificationsApi.setNotificationSettings(settings), settings],
  ['GET /feedback/captcha', () => feedbackApi.retrieveCaptcha()],
  ['POST /feedback/captcha-result', () => feedbackApi.getCaptchaPhraseResult('7k'), { phrase: '7k' }],
  ['POST error/post', () => languageChoice.sendLanguageDebugMessage('en')],
])('sends %s', async (request, send, body) => {
  // Each request gets the same successful answer, so a call that takes `success: false` as a
  // failure goes through here. The list fills up as requests arrive, and is therefore read only
  // after the call.
  const seen = fakeServer(() => ({ success: true }))
  // The comparison below needs the request to have been recorded. The rows of `hskApi` pass on
  // `.result`, because those calls return an object that holds the promise and not the promise
  // itself.
  await send()
  // Compares the whole list, so a call that sends nothing, or a second request besides the
  // expected one, fails as well. The path is taken literally, with its query and its slashes:
  // `assetTypes/3/` and `assetTypes/3` are different requests.
  expect(seen.map(({ method, path }) => `${method} ${path}`)).toEqual([request])
  // A row without a body leaves it unchecked, so such a row says nothing about what is sent along.
  // To hold a body fast, add it as the third entry.
  if (body) expect(seen[0]?.body).toEqual(body)
})

// These calls must not resolve on a refusal, or their callers would take the thing for deleted
// although the server has kept it.
it.each<[string, () => Promise<unknown>]>([
  ['an asset type', () => assetTypesApi.deleteAssetTypeWithFields(3)],
  ['a field of a type', () => fieldsOfType.deleteAssetTypeCustomField(3, 8)],
  ['a custom field', () => customFieldsApi.deleteCustomFiled(8)],
  ['a minibar', () => minibarApi.deleteType(3)],
])('takes a refusal to delete %s as a failure', async (_, send) => {
  // The refusal is an answer like any other, with `success: false` in it, so the call has to look
  // into the answer to notice it.
  fakeServer(() => ({ success: false }))
  // The promise of `rejects` has to be awaited, or the test could end before the outcome is known.
  await expect(send()).rejects.toThrow()
})
