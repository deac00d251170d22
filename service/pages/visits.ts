import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import { HTTPException } from 'hono/http-exception'
import { type Keeping, randomText, type SignedIn, type UserState } from '../session'
import { inSameLanguage, page, textsFor } from './layout'

/** A page that the application opens in the browser of its user, for them alone. */
export interface Visit {
  pageId: string
  /** Shows that an answer comes from the page. */
  formToken: string
  /** Its address has been used; from then on it opens only together with the `formToken`. */
  isOpen?: boolean
  userId: string
  /** Milliseconds since the epoch. */
  expiresAt: number
}

export type Visits<Asked> = ReturnType<typeof createVisits<Asked>>

const VALID_MS = 30 * 60_000

/** They end with the service, as does the application that waits for them. */
export function createVisits<Asked>(folder: string) {
  const visits = new Map<string, Visit & Asked>()
  return {
    /** Answers the address of its page. */
    start<Part>(c: Context<SignedIn<Part>>, asked: Asked) {
      for (const { pageId, expiresAt } of visits.values()) {
        if (expiresAt < Date.now()) visits.delete(pageId)
      }
      const pageId = randomText()
      const userId = c.var.session.userId
      const expiresAt = Date.now() + VALID_MS
      visits.set(pageId, { ...asked, pageId, userId, expiresAt, formToken: randomText() })
      return new URL(`${folder}/${pageId}`, c.req.url).href
    },
    find(pageId: string) {
      const visit = visits.get(pageId)
      return visit && visit.expiresAt > Date.now() ? visit : null
    },
  }
}

interface Visited<Asked, Account> {
  Variables: { visit: Visit & Asked; account: Account } & Keeping['Variables']
}

/** The pages of visits. Other users of the computer can read with which address a browser was started. */
export const visitPages = <Asked, Account extends UserState>(
  state: { accounts: Account[] },
  visits: Visits<Asked>,
) =>
  new Hono<Visited<Asked, Account>>().use('/:pageId', async (c, next) => {
    const visit = visits.find(c.req.param('pageId'))
    const account = state.accounts.find(({ user }) => user.id === visit?.userId)
    if (!visit || !account) return gonePage(c)
    if (c.req.method === 'GET' && c.req.query('form') !== visit.formToken) {
      if (visit.isOpen) return gonePage(c)
      visit.isOpen = true
      return backToPage(c, visit)
    }
    c.set('visit', visit)
    c.set('account', account)
    return next()
  })

export function checkFormToken({ formToken }: Visit, sent: unknown) {
  if (sent !== formToken) throw new HTTPException(403)
}

/** After an answer too, so that loading the page again sends nothing. */
export const backToPage = (c: Context, { formToken }: Visit) =>
  c.redirect(inSameLanguage(c, `${c.req.path}?form=${formToken}`), 303)

function gonePage(c: Context) {
  const t = textsFor(c)
  return page(c, t.goneTitle, html`<p>${t.pageGone}</p>`, 404)
}
