import { ajax } from '@/core/http/ajax'
import { isRefusal } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import { appHistory } from '@/core/navigation/appHistory'
import { openStartScreen } from '@/core/session/entryRoutes'
import { failureReasons, LoginFailure } from '@/core/session/LoginFailure'
import { user } from '@/core/session/user'
import { randomText } from '@/lib/random'
import { appOS, appVersion, edition } from '@/platform/build'
import { outside } from '@/platform/outside'
import { loginStore } from '../rememberedLogin'
import { requestToken } from './requestToken'

interface StartAnswer {
  error?: string
  loginType?: string
  authType?: string
  loginRedirect?: string
  partnerCI?: { forgottenPWUrl?: string }
}

/** Asks the server where this name signs on. Rejects with a `LoginFailure`. */
export async function startSignOn(loginName: string): Promise<StartAnswer> {
  const answer = await ajax<StartAnswer>('user/ssoLogin/start')
    .post({ loginName, appType: edition.appType, appOS, appVersion })
    .catch((failure: unknown) => {
      throw new LoginFailure(
        (failure instanceof HttpFailure && failure.field('error')) || failureReasons.connection,
      )
    })
  if (answer.error || isRefusal(answer)) throw new LoginFailure(answer.error || failureReasons.unknown)
  return answer
}

/** Leaves for the identity provider. The sign-on may end in the next app run, so all it needs is stored. */
export async function redirectToSso(address: string, authType: string, loginName: string): Promise<boolean> {
  const token = randomText('0123456789abcdefghijklmnopqrstuvwxyz', 26)
  await requestToken.keep(token)
  await loginStore.setItem('loginName', loginName, { protect: true })
  await loginStore.setItem('startUpUrl', appHistory.getStartupUrl())

  const target = `${address}&appToken=${token}&appOS=${appOS}`
  if (appOS.startsWith('browser')) return outside.replacePage(target)
  return outside.open(target.replace(/([?&]origin=)[^&]*/, `$1quivora://${authType}`))
}

let finishing: Promise<void> | undefined

/** Whether a sign-on has been started and waits to be finished, or is being finished. */
export async function hasPendingSignOn(): Promise<boolean> {
  return finishing !== undefined || (await requestToken.get()) !== null
}

/**
 * Exchanges the request token for a session. The return from the identity provider both resumes the app and
 * opens an address in it; the two share one exchange, since a token is good only once.
 */
export function finishSignOn(tokenOfAddress?: string): Promise<void> {
  finishing ??= exchangeToken(tokenOfAddress).finally(() => (finishing = undefined))
  return finishing
}

async function exchangeToken(tokenOfAddress = ''): Promise<void> {
  const token = (await requestToken.get()) ?? tokenOfAddress
  const startUpUrl = await loginStore.getItem<string>('startUpUrl')
  await requestToken.drop()
  if (startUpUrl) appHistory.setStartupUrlIfHome(startUpUrl)

  const session = await user.ssoLogin((await loginStore.getItem<string>('loginName')) ?? '', token, true)
  await user.initSession(session.user)
  await openStartScreen(session)
}
