import { type Context, Hono } from 'hono'
import { html } from 'hono/html'
import icon from '../../assets/icon.svg?raw'
import type { DeviceLogins } from '../deviceLogins'
import type { ServiceState } from '../state'
import { page, textsFor } from './layout'
import { signInPages } from './signInPages'

/** What only the service on a real computer can tell. */
export interface Place {
  /** The computer's name for its user. */
  userName: string
  /** Where the service keeps its data. */
  folder: string
  /** Whose language model the assistant asks, if any. */
  modelHost?: string
}

/** What the service shows in the user's browser. */
export const pages = (state: ServiceState, logins: DeviceLogins, { userName, ...place }: Place) =>
  new Hono()
    .route('/', signInPages(state, logins, userName))
    .get('/terms', termsPage)
    .get('/privacy', (c) => privacyPage(c, place))
    .get('/page.css', async (c) => {
      // Only now, as its pictures and fonts would delay each start of the application.
      const { default: css } = await import('./page.css?inline')
      return c.body(css, 200, { 'Content-Type': 'text/css' })
    })
    .get('/icon.svg', (c) => c.body(icon, 200, { 'Content-Type': 'image/svg+xml' }))

function termsPage(c: Context) {
  const { termsTitle, terms, prohibitedTitle, prohibited } = textsFor(c)
  return page(
    c,
    termsTitle,
    html`${terms.map((text) => html`<p>${text}</p>`)}
      <h2 id="prohibited-uses">${prohibitedTitle}</h2>
      <ul>${prohibited.map((text) => html`<li>${text}</li>`)}</ul>`,
  )
}

function privacyPage(c: Context, { folder, modelHost }: Omit<Place, 'userName'>) {
  const t = textsFor(c)
  return page(
    c,
    t.privacyTitle,
    html`${modelHost && html`<p>${t.privacySent(modelHost)}</p>`}
      <p>${modelHost ? t.privacyIntroWithModel : t.privacyIntro}</p>
      <ul>${t.privacyKept.map((text) => html`<li>${text}</li>`)}</ul>
      <p>${t.privacyFolder}<br /><code>${folder}</code></p>
      <p>${t.privacyDelete}</p>`,
  )
}
