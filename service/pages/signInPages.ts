import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import { z } from 'zod'
import { formatLinkCode, normalizeLinkCode } from '../../common/account'
import type { OnlineUser } from '../../common/online'
import type { DeviceLogin, DeviceLogins } from '../deviceLogins'
import { createNetwork } from '../referrals/network'
import { newAccount, type ServiceState } from '../state'
import { page, textsFor } from './layout'

const PROVIDERS: Record<string, string | undefined> = { google: 'Google', apple: 'Apple' }

const accountForm = z.object({
  name: z.string().trim().min(1).max(100),
  email: z.union([z.literal(''), z.email().max(200)]),
})
type AccountForm = z.infer<typeof accountForm>

/**
 * Where the user says whether a computer may sign in, and as whom. No accounts of other makers stand
 * behind this service: it has those that were entered here.
 */
export function signInPages(state: ServiceState, logins: DeviceLogins, userName: string) {
  /** An account is known by its name and e-mail. */
  function accountOf({ name, email }: AccountForm) {
    const isSame = (user: OnlineUser) =>
      user.name.toLowerCase() === name.toLowerCase() &&
      user.email.toLowerCase() === email.toLowerCase()
    const known = state.accounts.find(({ user }) => isSame(user))
    const account = known ?? newAccount(name, email)
    state.accounts = [account, ...state.accounts.filter((other) => other !== account)]
    if (!known) createNetwork(state).acceptInvites(account)
    return account
  }

  return new Hono()
    .get('/device', (c) => {
      const typed = c.req.query('code')
      const login = typed && logins.findTyped(normalizeLinkCode(typed))
      if (!login) return codePage(c, typed)
      return c.redirect(`/sign-in/${login.pageId}?key=${login.pageKey}`, 303)
    })
    .get('/sign-in/:pageId', (c) => {
      const login = logins.find('pageId', c.req.param('pageId'))
      if (login?.status !== 'pending') return answeredPage(c, login)
      if (!login.pageKey || login.pageKey !== c.req.query('key')) return answeredPage(c)
      return askingPage(c, login, state.accounts[0]?.user ?? { name: userName, email: '' })
    })
    .post('/sign-in/:pageId', async (c) => {
      const { formToken, answer, ...entered } = await c.req.parseBody<Record<string, string>>()
      const login = logins.find('pageId', c.req.param('pageId'))
      if (login?.status === 'pending') {
        if (formToken !== login.formToken) return c.body(null, 403)
        if (answer === 'allow') {
          const account = accountForm.safeParse(entered)
          if (!account.success) return askingPage(c, login, entered, textsFor(c).invalidAccount)
          logins.authorize(login, accountOf(account.data).user.id)
        } else {
          logins.deny(login)
        }
      }
      const { pathname, search } = new URL(c.req.url)
      return c.redirect(pathname + search, 303) // so that loading the page again sends nothing
    })
}

function askingPage(
  c: Context,
  { deviceName, userCode, formToken }: DeviceLogin,
  { name = '', email = '' }: Partial<AccountForm>,
  problem?: string,
) {
  const t = textsFor(c)
  const provider = PROVIDERS[c.req.query('provider') ?? '']
  return page(
    c,
    t.askTitle,
    html`<div class="device">
        <span>${t.askingDevice}</span>
        <strong>${deviceName ?? t.namelessDevice}</strong>
        <span>${t.shownCode}: <strong>${formatLinkCode(userCode)}</strong></span>
      </div>
      <form method="post">
        <input type="hidden" name="formToken" value="${formToken}" />
        <div class="row">
          <label>${t.name}<input name="name" value="${name}" maxlength="100" required autocomplete="name" /></label>
          <label>${t.email}<input name="email" value="${email}" maxlength="200" type="email" autocomplete="email" /></label>
        </div>
        ${problem && html`<p class="problem" role="alert">${problem}</p>`}
        <p class="hint">${provider ? t.withoutProvider(provider) : t.accountHint} ${t.otherAccount}</p>
        <div class="row">
          <button class="primary" name="answer" value="allow">${t.allow}</button>
          <button name="answer" value="deny" formnovalidate>${t.deny}</button>
        </div>
      </form>`,
    problem ? 400 : 200,
  )
}

function answeredPage(c: Context, login?: DeviceLogin) {
  const t = textsFor(c)
  if (login?.status === 'authorized')
    return page(c, t.authorizedTitle, html`<p>${t.authorized}</p>`)
  if (login?.status === 'denied') return page(c, t.deniedTitle, html`<p>${t.denied}</p>`)
  return page(c, t.goneTitle, html`<p>${t.gone}</p>`, 404)
}

/** For a computer whose own browser doesn't open. */
function codePage(c: Context, typed?: string) {
  const t = textsFor(c)
  return page(
    c,
    t.codeTitle,
    html`<form>
      <label>${t.code}<input name="code" value="${typed ?? ''}" maxlength="7" required autofocus autocomplete="off" spellcheck="false" /></label>
      ${typed !== undefined && html`<p class="problem" role="alert">${t.wrongCode}</p>`}
      <button class="primary">${t.continue}</button>
    </form>`,
    typed === undefined ? 200 : 404,
  )
}
