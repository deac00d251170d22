/*
 * Leads a visit through connecting a Drive and, where the visit asks for files, picking them. GET
 * shows the page for the visit's current step, or the way back once the visit has a link. POST
 * takes the answer, changes the account and the visit, and sends the browser back to the page,
 * which then shows the next step. Uploaded files are stored while the form is still being read,
 * before the answer is looked at.
 */
import type { Context } from 'hono'
import { html } from 'hono/html'
import { z } from 'zod'
import { PRODUCT_NAME } from '../../common/product'
import { type DriveFile, newDriveFileId } from '../drive'
import { type DriveVisit, type DriveVisits, endVisit } from '../google/driveVisits'
import type { Google, SentFile } from '../google/google'
import { asNow } from '../session'
import type { Account, ServiceState } from '../state'
import { languageOf, page, textsFor } from './layout'
import { backToPage, checkFormToken, visitPages } from './visits'

const emailForm = z.email().max(200)

/** Where the user connects a Drive and picks files in it. Its files lie on this computer. */
export function drivePages(state: ServiceState, visits: DriveVisits, google: Google) {
  // Stores the bytes first and lists the file in the account last, so the account never lists a
  // file whose bytes failed to arrive.
  async function addFile(account: Account, { name, mimeType, bytes }: SentFile) {
    const id = newDriveFileId()
    try {
      await google.files.append(id, 0, bytes)
    } catch (error) {
      await google.files.remove(id) // it has not come whole
      throw error
    }
    const size = await google.files.size(id)
    account.driveFiles = [...account.driveFiles, { id, name, mimeType, size }]
    return id
  }

  return visitPages(state, visits)
    .get('/:pageId', (c) => {
      const { visit, account } = c.var
      // A visit with a link has ended, whatever its step says, so this comes before the steps.
      if (visit.link) return answeredPage(c, visit.link)
      // Suggests the e-mail of the Drive connected before, else the one the user signed in with.
      return visit.step === 'connect'
        ? connectPage(c, visit, account.driveAccount?.email ?? account.user.email)
        : pickPage(c, visit, account)
    })
    .post('/:pageId', async (c) => {
      const { visit, account } = c.var
      const added: string[] = []
      const fields = await google.readForm(c.req.raw, async (file, before) => {
        // Checked before the file is stored. The token has to be among the fields ahead of the
        // file, which is why the form has its hidden input first.
        checkFormToken(visit, before.get('formToken'))
        added.push(await addFile(account, file))
      })
      // A form without files never runs the callback above, so the token is checked here too.
      checkFormToken(visit, fields.get('formToken'))

      const email = fields.get('email')?.trim() ?? ''
      // Newly uploaded files count as picked without a tick.
      const picked = [...fields.getAll('picked'), ...added]
      // Any other answer changes nothing and leads back to the same page.
      switch (fields.get('answer')) {
        case 'deny':
          endVisit(visit, 'denied')
          break
        case 'cancel':
          endVisit(visit, 'cancelled')
          break
        case 'allow':
          if (!emailForm.safeParse(email).success) {
            return connectPage(c, visit, email, textsFor(c).invalidEmail)
          }
          // `asNow` has to come before the assignments below, as it is the earlier values that
          // must return when the state can't be kept.
          c.var.ifNotKept(asNow(account, 'driveAccount'))
          c.var.ifNotKept(asNow(visit, 'step', 'link'))
          account.driveAccount = { email, needsReconnect: false }
          // Without a link the visit goes on, and the page the browser loads next is the one for
          // picking.
          if (visit.picks) visit.step = 'pick'
          else endVisit(visit, 'connected')
          break
        case 'pick':
          if (picked.length === 0) return pickPage(c, visit, account, textsFor(c).nothingPicked)
          endVisit(visit, 'connected', picked)
      }
      return backToPage(c, visit)
    })
}

/**
 * The deny button has `formnovalidate`, so the user can refuse while the e-mail field is empty or
 * wrong.
 */
function connectPage(c: Context, { formToken }: DriveVisit, email: string, problem?: string) {
  const t = textsFor(c)
  return page(
    c,
    t.connectTitle,
    html`<p>${t.connect}</p>
      <form method="post">
        <input type="hidden" name="formToken" value="${formToken}" />
        <label>${t.driveEmail}<input name="email" value="${email}" maxlength="200" type="email" required autocomplete="email" /></label>
        ${problem && html`<p class="problem" role="alert">${problem}</p>`}
        <p class="hint">${t.driveHint}</p>
        <div class="row">
          <button class="primary" name="answer" value="allow">${t.connectDrive}</button>
          <button name="answer" value="deny" formnovalidate>${t.deny}</button>
        </div>
      </form>`,
    problem ? 400 : 200,
  )
}

/**
 * Cancelling has a form of its own, so it neither uploads the chosen files nor sends the ticks.
 * The first form is multipart, as otherwise the browser would send the names of the files without
 * their bytes.
 */
function pickPage(
  c: Context,
  { formToken, mimeTypes = [] }: DriveVisit,
  { driveFiles }: Account,
  problem?: string,
) {
  const t = textsFor(c)
  // A visit that names no types accepts every file, and a file of unknown type is shown rather
  // than hidden.
  const isWanted = ({ mimeType }: DriveFile) =>
    mimeTypes.length === 0 || mimeType === undefined || mimeTypes.includes(mimeType)
  // `addFile` appends, so reversing puts the latest first. `filter` has made a new array, and the
  // account's own order stays.
  const files = driveFiles.filter(isWanted).reverse()
  return page(
    c,
    t.pickTitle,
    html`<form method="post" enctype="multipart/form-data">
        <input type="hidden" name="formToken" value="${formToken}" />
        ${
          files.length > 0
            ? html`<ul class="files">${files.map(
                ({ id, name, size }) =>
                  html`<li><label><input type="checkbox" name="picked" value="${id}" /><span>${name}</span><small>${sizeText(c, size)}</small></label></li>`,
              )}</ul>`
            : html`<p>${t.noFiles}</p>`
        }
        <label>${t.addFiles}<input type="file" name="added" multiple accept="${mimeTypes.join(',')}" /></label>
        ${problem && html`<p class="problem" role="alert">${problem}</p>`}
        <p class="hint">${t.driveHint}</p>
        <button class="primary" name="answer" value="pick">${t.pick}</button>
      </form>
      <form method="post">
        <input type="hidden" name="formToken" value="${formToken}" />
        <button name="answer" value="cancel">${t.cancel}</button>
      </form>`,
    problem ? 400 : 200,
  )
}

/**
 * Counts a million bytes as one MB: 2500000 gives "2.5 MB" in English and "2,5 MB" in Vietnamese.
 * A missing size shows as zero.
 */
function sizeText(c: Context, bytes: DriveFile['size']) {
  const style = { minimumFractionDigits: 1, maximumFractionDigits: 1 }
  return `${(Number(bytes ?? 0) / 1e6).toLocaleString(languageOf(c), style)} MB`
}

/** The browser goes on to the application by itself, unless it doesn't know whom the link is for. */
function answeredPage(c: Context, link: string) {
  const t = textsFor(c)
  // Zero seconds: the browser follows the link at once, and the button remains for when that leads
  // nowhere.
  c.header('Refresh', `0;url=${link}`)
  const button = html`<a class="button primary" href="${link}">${t.openApplication(PRODUCT_NAME)}</a>`
  // Only the link brings the application these files.
  const hasFiles = new URL(link).searchParams.get('picked') !== ''
  return page(
    c,
    t.backTitle,
    hasFiles
      ? html`<p>${t.backWithFiles}</p>${button}`
      : html`<p>${t.back}</p>${button}<p class="hint">${t.noHandler}</p>`,
  )
}
