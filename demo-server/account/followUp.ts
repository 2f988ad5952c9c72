/*
 * Serves the form that a member has to deal with after login, and takes in what it sends. The GET
 * route gathers its answer from the member's record, zubs and preferences. The POST route checks
 * agreements and password first, then writes record, preferences and picture, and clears the
 * member's followUp near the end. A third route confirms the privacy agreement alone. The followUp
 * on the member decides what is asked for.
 */
import type { ImportantSettings } from '@/login/followUpApi'
import type { Api } from '../api'
import { timeOfText } from '../clock'
import { memberOf, zubIDsOf, zubOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import { maySkip } from '../session/sessions'
import { passwordRules, rotateToken } from './credentials'
import { bindPicture } from './picture'
import { preferencesOf } from './preferences'

/** The summary's time of day, which is stored as a moment of some day. */
const timeText = (time: number) =>
  new Date(time * 1000).toLocaleTimeString('de-DE', { hour: '2-digit', minute: '2-digit' })

export function followUpRoutes(api: Api): void {
  const { demo } = api

  api.get('user/importantSettings.json', ({ userID }): ImportantSettings => {
    const member = memberOf(demo, userID)
    const { record, followUp, skipEnd } = member
    const isNew = followUp === 'acceptionRequired'
    const zubs = zubIDsOf(member).map((ID) => zubOf(demo, ID))
    // A newcomer gets one entry for each zub, such as { 1: true, 2: true }; for other members the
    // map is empty.
    const agreements = Object.fromEntries(isNew ? zubs.map(({ ID }) => [ID, true]) : [])
    const home = zubOf(demo, record.homezubID)
    const { mail } = preferencesOf(demo, userID)
    return {
      userID,
      language: record.language,
      wordMapping: home.wording,
      newUser: isNew,
      zubList: Object.fromEntries(zubs.map(({ ID, name, logo, type }) => [ID, { ID, name, logo, type }])),
      homeZubId: home.ID,
      acceptAbb: agreements,
      acceptPA: agreements,
      email: record.email,
      subscribedNewsletter: mail.newsletter,
      hadNotificationSummary: mail.dailySummary.active,
      notificationSummarize: mail.dailySummary.time ? timeText(mail.dailySummary.time) : '8:00',
      hasImage: Boolean(record.image),
      image: record.image,
      gender: record.gender,
      needNewPWD: isNew && member.password !== undefined,
      requireNewPin: isNew || followUp === 'requireNewPin',
      passwordPolicy: passwordRules,
      allowSkip: maySkip(member),
      skipEnd,
      zubLogo: home.logo,
    }
  })

  api.post('user/setImportantSettings', (call) => {
    const { body, userID } = call
    const member = memberOf(demo, userID)
    if (member.followUp === 'acceptionRequired') {
      // A zub counts as agreed when its ID is ticked in both maps, agb and acceptpa. One zub
      // without both ticks ends the request before anything is written.
      const isAgreed = (ID: number) => ['agb', 'acceptpa'].every((name) => body.record(name).flag(String(ID)))
      if (!zubIDsOf(member).every(isAgreed)) badRequest('the agreements must be accepted')
    }
    if (body.has('pwd1')) {
      // The old password has to be compared before the next line overwrites it.
      if (body.text('oldPwd') !== member.password) refuse('wrongOld')
      member.password = body.text('pwd1')
    }

    Object.assign(member.record, {
      gender: body.text('gender'),
      ...(body.has('chosenGender') && { chosenGender: body.text('chosenGender') }),
      email: body.text('email1'),
    })
    const { mail } = preferencesOf(demo, userID)
    mail.newsletter = body.flag('subscribeNewsletter')
    // Without a time, 0 is stored, which the GET route shows as 8:00. The date only makes a full
    // moment of the time; timeText gives back just hour and minute.
    mail.dailySummary = {
      active: body.flag('sendEMailNotification'),
      time: body.has('notificationTime') ? timeOfText(`01.01.2026 ${body.text('notificationTime')}`) : 0,
    }
    bindPicture(demo, member, body.text('ticket', ''))
    // Cleared after the checks, so a refused form stays due.
    delete member.followUp
    return { success: true, ...(body.has('pwd1') && rotateToken(demo, call)) }
  })

  api.get('user/reconfirmPrivacy', ({ userID }) => {
    const member = memberOf(demo, userID)
    // Another follow-up, such as acceptionRequired, stays due; skipEnd goes in either case.
    if (member.followUp === 'reconfirmPrivacy') delete member.followUp
    delete member.skipEnd
    return { success: true }
  })
}
