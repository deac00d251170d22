import type { Context } from 'hono'
import { html } from 'hono/html'
import { languageOf, page as ownPage } from '../pages/layout'
import type { SiteAnswers } from './answers'
import type { SitePost } from './siteState'
import { texts } from './texts'

/** What the browser loads for these pages, by name. */
const FILES = import.meta.glob<string>('./studio/*.{js,css}', { query: '?raw', import: 'default' })

const TYPES = { js: 'text/javascript', css: 'text/css' } as const

/**
 * The name is just a key into the table that the glob made, so a request never turns into a path
 * of its own, and an unknown name gets 404.
 */
export async function studioFile(c: Context) {
  const name = c.req.param('file') ?? ''
  const load = FILES[`./studio/${name}`]
  if (!load) return c.notFound()
  // The glob takes in nothing but .js and .css, so what isn't a script is a style sheet.
  const type = name.endsWith('.js') ? TYPES.js : TYPES.css
  return c.body(await load(), 200, { 'Content-Type': type, 'Cache-Control': 'no-store' })
}

/**
 * Inline scripts don't run under this policy, so a page's data can't come in one. `data:` is
 * needed for the icon and the account's picture.
 */
const POLICY =
  "default-src 'none'; script-src 'self'; style-src 'self'; img-src 'self' data:; media-src blob:; connect-src 'self'; form-action 'self'; frame-ancestors 'none'; base-uri 'none'"

type Html = ReturnType<typeof html>

/** `data` is for the script of that name. */
function studioPage(c: Context, title: string, content: Html, script?: string, data: object = {}) {
  c.header('Content-Security-Policy', POLICY)
  c.header('Referrer-Policy', 'same-origin')
  c.header('Cache-Control', 'no-store')
  // `html` escapes the strings put into it, so the quotes in the JSON don't end the `data-page`
  // attribute. Without a script, `undefined` leaves nothing behind.
  return c.html(
    html`<!doctype html>
      <html lang="${languageOf(c)}">
        <head>
          <meta charset="utf-8" />
          <title>${title}</title>
          <link rel="icon" href="data:," />
          <link rel="stylesheet" href="/studio/studio.css" />
          ${script && html`<script type="module" src="/studio/${script}.js"></script>`}
        </head>
        <body data-page="${JSON.stringify(data)}">
          <p class="stand-in" role="note">${texts[languageOf(c)].standIn}</p>
          ${content}
        </body>
      </html>`,
  )
}

/** A round picture with the first letter of the name. */
const pictureOf = (username: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><rect width="64" height="64" fill="#a2195b"/><text x="32" y="43" font-family="sans-serif" font-size="32" text-anchor="middle" fill="#fff">${username[0]?.toUpperCase()}</text></svg>`,
  )}`

const accountBar = (username: string) => html`
  <header>
    <nav>
      <a href="/tiktokstudio">Home</a>
      <a href="/tiktokstudio/upload">Upload</a>
      <a href="/tiktokstudio/content">Posts</a>
      <a href="/logout">Log out</a>
    </nav>
    <img data-tt="components_Avatar_AvatarImg" src="${pictureOf(username)}" alt="" />
  </header>`

/**
 * `refused` is the name as it was entered, and undefined on a first visit. It is compared with
 * undefined because an empty name can be refused as well, and must also show the problem and
 * answer 400.
 */
export function loginPage(c: Context, refused?: string) {
  const t = texts[languageOf(c)]
  return ownPage(
    c,
    t.signInTitle,
    html`<p>${t.signInHint}</p>
      <form method="post">
        <label>${t.username}<input name="username" value="${refused ?? ''}" maxlength="25" required autofocus autocomplete="off" spellcheck="false" /></label>
        ${refused !== undefined && html`<p class="problem" role="alert">${t.wrongName}</p>`}
        <button class="primary">${t.signIn}</button>
      </form>`,
    refused === undefined ? 200 : 400,
  )
}

export const homePage = (c: Context, username: string) =>
  studioPage(
    c,
    'Studio',
    html`${accountBar(username)}
      <main><h1><a data-tt="NewHome_UserInfo_a" href="/@${username}">${username}</a></h1></main>`,
  )

/**
 * The answers reach the script as JSON, which leaves out functions: `upload` and `post` stay with
 * the server, and the rest is fixed for a page once it is loaded.
 */
export const uploadPage = (c: Context, username: string, answers: SiteAnswers) =>
  studioPage(c, 'Upload', html`${accountBar(username)}<main id="studio"></main>`, 'upload', answers)

export const contentPage = (c: Context, username: string, posts: SitePost[]) =>
  studioPage(c, 'Posts', html`${accountBar(username)}<main id="posts"></main>`, 'content', {
    posts,
  })

const TIME = { dateStyle: 'medium', timeStyle: 'short' } as const

/** What the user sees who opens a post from the application. */
export function postPage(c: Context, { username, caption, file, scheduledFor }: SitePost) {
  const t = texts[languageOf(c)]
  // Null for a post that wasn't planned, which also leaves out the hint below. The time is written
  // in the user's language, but in the time zone of the service.
  const time = scheduledFor && new Date(scheduledFor).toLocaleString(languageOf(c), TIME)
  return ownPage(
    c,
    t.postTitle,
    html`<p>${t.post}</p>
      <div class="device">
        <span>@${username}</span>
        <strong>${file.name}</strong>
        ${caption.split('\n').map((line) => html`<span>${line}</span>`)}
      </div>
      ${time && html`<p class="hint">${t.scheduledFor} ${time}</p>`}`,
  )
}
