/*
 * Lets the user answer a computer's request to sign in. A typed code leads to the sign-in page of
 * its login, which offers the known accounts and a form for another one. The answer authorizes or
 * denies the login, and a redirect then loads the same address again, which now shows the outcome.
 * Accounts live in `state.accounts`, with the one that signed in last at the front.
 */
import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import { z } from 'zod'
import { formatLinkCode, normalizeLinkCode } from '../../common/account'
import type { OnlineUser } from '../../common/online'
import { smallBody } from '../body'
import type { DeviceLogin, DeviceLogins } from '../deviceLogins'
import { createNetwork } from '../referrals/network'
import { type Account, newAccount, type ServiceState } from '../state'
import { page, person, textsFor } from './layout'

/**
 * Affects only the hint on the page: whichever provider the application names, the user signs in
 * with a name and an e-mail.
 */
const PROVIDERS: Record<string, string | undefined> = { google: 'Google', apple: 'Apple' }

/**
 * The e-mail may be left empty. The name may not, and blanks alone don't count, as it is trimmed
 * before its length is checked.
 */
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
  /** An e-mail has one account, whatever name is typed with it; without one, the name tells. */
  function accountOf({ name, email }: AccountForm) {
    const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()
    const withEmail = state.accounts.filter(({ user }) => isSame(user.email, email))
    const named = withEmail.find(({ user }) => isSame(user.name, name))
    // Where several accounts share the e-mail, the name decides between them, and the first is
    // taken if no name fits.
    return named ?? (email ? withEmail[0] : undefined) ?? newAccount(name, email)
  }

  function signIn(login: DeviceLogin, account: Account) {
    // Has to be asked before the next line, which puts the account into the list either way.
    const isNew = !state.accounts.includes(account)
    // Moves the account to the front, where the asking page gives it the primary button next time.
    // The comparison is by identity, so a copy of a known account would be listed twice.
    state.accounts = [account, ...state.accounts.filter((other) => other !== account)]
    if (isNew) createNetwork(state).acceptInvites(account)
    logins.authorize(login, account.user.id)
  }

  // `entered` is there only when the form was refused: it fills the fields again and brings the
  // error message. The computer's user name is suggested only while there are no accounts.
  const ask = (c: Context, login: DeviceLogin, entered?: Partial<AccountForm>) =>
    askingPage(
      c,
      login,
      state.accounts.map(({ user }) => user),
      entered ?? { name: state.accounts.length > 0 ? '' : userName },
      entered && textsFor(c).invalidAccount,
    )

  return new Hono()
    .get('/device', (c) => {
      const typed = c.req.query('code')
      const login = typed && logins.findTyped(normalizeLinkCode(typed))
      // `?code=` with nothing after it counts as a wrong code and gives 404, whereas an address
      // without `code` shows the plain form.
      if (!login) return codePage(c, typed)
      return c.redirect(`/sign-in/${login.pageId}?key=${login.pageKey}`, 303)
    })
    .get('/sign-in/:pageId', (c) => {
      const login = logins.find('pageId', c.req.param('pageId'))
      // An unknown login has no status either, so it ends here too, with the page that says it is
      // gone.
      if (login?.status !== 'pending') return answeredPage(c, login)
      // A login without a key is turned down as well; otherwise an address without `key` would
      // match it. The answer is the same as for an unknown login.
      if (!login.pageKey || login.pageKey !== c.req.query('key')) return answeredPage(c)
      return ask(c, login)
    })
    .post('/sign-in/:pageId', smallBody, async (c) => {
      const { formToken, answer, userId, ...entered } =
        await c.req.parseBody<Record<string, string>>()
      const login = logins.find('pageId', c.req.param('pageId'))
      // A login that has been answered already isn't changed again; the redirect shows what was
      // decided.
      if (login?.status === 'pending') {
        if (formToken !== login.formToken) return c.body(null, 403)
        // The buttons beside known accounts send a `userId` and no `answer`, so this is looked at
        // first.
        const known = state.accounts.find(({ user }) => user.id === userId)
        if (known) {
          signIn(login, known)
        } else if (answer === 'allow') {
          const account = accountForm.safeParse(entered)
          if (!account.success) return ask(c, login, entered)
          signIn(login, accountOf(account.data))
        } else {
          // Whatever is neither a known user nor "allow" denies the login.
          logins.deny(login)
        }
      }
      // The query goes along, so the key, provider and language survive the redirect.
      const { pathname, search } = new URL(c.req.url)
      return c.redirect(pathname + search, 303) // so that loading the page again sends nothing
    })
}

function askingPage(
  c: Context,
  { deviceName, userCode, formToken }: DeviceLogin,
  known: OnlineUser[],
  { name = '', email = '' }: Partial<AccountForm>,
  problem?: string,
) {
  const t = textsFor(c)
  // An unknown or missing provider gives undefined, and the general hint appears instead.
  const provider = PROVIDERS[c.req.query('provider') ?? '']
  return page(
    c,
    t.askTitle,
    html`<div class="device">
        <span>${t.askingDevice}</span>
        <strong>${deviceName ?? t.namelessDevice}</strong>
        <span>${t.shownCode}: <strong>${formatLinkCode(userCode)}</strong></span>
      </div>
      ${
        known.length > 0 &&
        html`<form method="post">
          <input type="hidden" name="formToken" value="${formToken}" />
          <ul class="people">${known.map(
            ({ id, name, email }, index) =>
              html`<li>${person(name, email)}<button ${index === 0 ? html`class="primary"` : ''} name="userId" value="${id}" aria-label="${t.signIn}: ${name} ${email}">${t.signIn}</button></li>`,
          )}</ul>
        </form>
        <h2>${t.somebodyElse}</h2>`
      }
      <form method="post">
        <input type="hidden" name="formToken" value="${formToken}" />
        <div class="row">
          <label>${t.name}<input name="name" value="${name}" maxlength="100" required autocomplete="name" /></label>
          <label>${t.email}<input name="email" value="${email}" maxlength="200" type="email" autocomplete="email" /></label>
        </div>
        ${problem && html`<p class="problem" role="alert">${problem}</p>`}
        <p class="hint">${provider ? t.withoutProvider(provider) : t.accountHint}</p>
        <div class="row">
          <button ${known.length > 0 ? '' : html`class="primary"`} name="answer" value="allow">${t.allow}</button>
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
  // Reached without a login, and with one that was neither authorized nor denied.
  return page(c, t.goneTitle, html`<p>${t.gone}</p>`, 404)
}

/** For a computer whose own browser doesn't open. */
function codePage(c: Context, typed?: string) {
  const t = textsFor(c)
  // The form has no method, so the browser sends the code in the query of this same address.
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
