/*
 * Plays single sign-on through in four steps: start gives the address of the login page, that page
 * links to approve, approve stores the member's ID under the app's token, and finish trades the
 * token for a session through admit. The token map is what connects the browser's visit with the
 * app's request, so finish is refused until approve has run.
 */
import type { Api } from '../api'
import { memberOf } from '../hotel/hotel'
import { badRequest, refuse } from '../refusals'
import { defineState } from '../state'
import { admit, findByName } from './login'

/** Who has signed on at the identity provider, by the app's request token. Each token is good for one login. */
const signOnsOf = defineState(() => new Map<string, number>())

/**
 * Numeric references work in element text and in quoted attributes alike: "&" becomes "&#38;".
 */
const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * The content is inserted as it is, so callers escape what they put into it.
 */
const page = (content: string) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>Demo identity provider</title>
<style>
  body { max-width: 22rem; margin: 20vh auto; padding: 0 1rem; font: 1rem/1.5 system-ui; text-align: center }
  a { display: block; padding: .75rem; border-radius: .75rem; background: #232833; color: #fff; text-decoration: none }
</style>
<main><h1>Demo identity provider</h1>${content}</main></html>`

/** Single sign-on, with pages that stand in for a customer's identity provider. */
export function signOnRoutes(api: Api): void {
  const { demo } = api

  api.open.post('user/ssoLogin/start', ({ body, request }) => {
    const member = findByName(demo, body.text('loginName'))
    // Members who log in by password get the same refusal as unknown names.
    if (!member?.record.passwordsDisabled) refuse('noUserFound')
    const origin = `${request.protocol}://${request.host}`
    return {
      success: true,
      loginType: 'singleSignOn',
      authType: 'oauth',
      loginRedirect: `${origin}/idp/login?origin=${origin}&userID=${member.ID}`,
    }
  })

  api.open.get('idp/login', ({ query, response }) => {
    const { ID, record } = memberOf(demo, query.number('userID'))
    // The address from start holds no appToken, so whoever opens it has to add one.
    const approval = new URLSearchParams({
      userID: String(ID),
      appToken: query.text('appToken'),
      origin: query.text('origin'),
    })
    response.send(
      page(`<a href="approve?${escape(approval.toString())}">Continue as ${escape(record.name)}</a>`),
    )
  })

  api.open.get('idp/approve', ({ query, response }) => {
    const appToken = query.text('appToken')
    // The token goes unescaped into an address and a page below, hence the narrow set of
    // characters.
    if (!/^[a-z\d]+$/.test(appToken)) badRequest('appToken is malformed')
    signOnsOf(demo).set(appToken, query.number('userID'))

    if (query.text('origin').startsWith('http')) response.redirect(`/#!/login/sso?appToken=${appToken}`)
    else
      response.send(
        page(
          `<p>You are signed on. Close this page to go on.</p><a href="quivora://oauth/${appToken}">Open the app</a>`,
        ),
      )
  })

  api.open.get('idp/logout', ({ response }) => response.send(page('<p>You are signed out.</p>')))

  api.open.post('user/ssoLogin/finish', ({ body }) => {
    const appToken = body.text('appToken')
    const userID = signOnsOf(demo).get(appToken) ?? refuse('ssoLoginNotCompleted')
    // Deleted before admit runs, so a refusal there uses the token up as well.
    signOnsOf(demo).delete(appToken)
    return { ...admit(demo, memberOf(demo, userID), body), jwtAuthEnabled: true }
  })
}
