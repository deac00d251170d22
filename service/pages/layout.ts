import type { Context } from 'hono'
import { accepts } from 'hono/accepts'
import { html } from 'hono/html'
import { PRODUCT_NAME } from '../../common/product'
import { type Texts, texts } from './texts'

type Language = keyof typeof texts
type Html = ReturnType<typeof html>
type Status = 200 | 400 | 404

const isLanguage = (language = ''): language is Language => Object.hasOwn(texts, language)

/** That of the application, where this has opened the page. Else what the browser asks for, or Vietnamese. */
export function languageOf(c: Context): Language {
  const language = c.req.query('language') ?? c.req.query('lang') // as TikTok calls it
  return isLanguage(language) ? language : languageOfBrowser(c)
}

const languageOfBrowser = (c: Context) =>
  accepts(c, {
    header: 'Accept-Language',
    supports: Object.keys(texts),
    default: 'vi',
    match: (accepted, { supports, default: otherwise }) =>
      accepted
        .toSorted((one, other) => other.q - one.q)
        .map(({ type }) => type.slice(0, 2).toLowerCase())
        .find((language) => supports.includes(language)) ?? otherwise,
  }) as Language

/** An address here, for a link or redirect: the next page speaks the same language. */
export function inSameLanguage(c: Context, path: string) {
  const language = c.req.query('language')
  return isLanguage(language)
    ? `${path}${path.includes('?') ? '&' : '?'}language=${language}`
    : path
}

export const textsFor = (c: Context): Texts => texts[languageOf(c)]

const HEADERS = {
  // Nothing from elsewhere, and no other page around it that could have its buttons pressed.
  'Content-Security-Policy':
    "default-src 'none'; img-src 'self' data:; font-src data:; style-src 'self'; form-action 'self'; frame-ancestors 'none'; base-uri 'none'",
  'X-Frame-Options': 'DENY',
  'X-Content-Type-Options': 'nosniff',
  'Referrer-Policy': 'same-origin',
  'Cache-Control': 'no-store',
}

/** Whatever goes into `html` is escaped there. */
export function page(c: Context, title: string, content: Html | Html[], status: Status = 200) {
  const { termsTitle, privacyTitle } = textsFor(c)
  for (const [name, value] of Object.entries(HEADERS)) c.header(name, value)
  return c.html(
    html`<!doctype html>
      <html lang="${languageOf(c)}">
        <head>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>${title} – ${PRODUCT_NAME}</title>
          <link rel="icon" href="/icon.svg" />
          <link rel="stylesheet" href="/page.css" />
        </head>
        <body class="fan-stage">
          <div class="fan" data-unfolding="true">
            <div class="fan-blade"></div>
            <div class="fan-blade"></div>
            <div class="fan-blade"></div>
            <div class="fan-blade"></div>
          </div>
          <div class="fan-words">
            <main class="start-column">
              <header><img src="/icon.svg" alt="" />${PRODUCT_NAME}</header>
              <h1>${title}</h1>
              ${content}
              <footer><a href="${inSameLanguage(c, '/terms')}">${termsTitle}</a> · <a href="${inSameLanguage(c, '/privacy')}">${privacyTitle}</a></footer>
            </main>
          </div>
        </body>
      </html>`,
    status,
  )
}

/** In a list of people. */
export const person = (name: string, about: string) =>
  html`<span>${name}<small>${about}</small></span>`
