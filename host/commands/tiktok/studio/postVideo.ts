import { parse } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import type { ElementHandle } from 'puppeteer-core'
import type { UploadLedgerEntry, UploadProgress, UploadResult } from '../../../../common/tiktok'
import { TikTokError } from '../errors'
import type { SidecarEvent, UploadParams } from '../protocol'
import { signedInAccount, siteTime } from './account'
import type { Chrome } from './chrome'
import { findPost } from './findPost'
import { fillForm } from './form'
import { findPostButton, type PostButton } from './postButton'
import { StudioPage } from './StudioPage'
import { ADDRESSES, isListOfPosts, MARKERS, POST, UPLOAD } from './site'

interface Talk {
  tell: (event: SidecarEvent) => void
  /** Resolves when it is on the disk that Post is pressed. Rejects when the user cancels before. */
  mayPress: Promise<void>
  /** Aborted when the user cancels. */
  signal: AbortSignal
}

/** A connection that brings nothing new for so long is dead. */
const LONGEST_STANDSTILL_MS = 5 * 60_000
const LONGEST_MOVE_MS = 15_000
const LONGEST_DRAWING_MS = 10_000
const LONGEST_LOOK_MS = 5000

/** Posts one video. What is told to the ledger is certain: `failed` means that nothing was posted. */
export async function postVideo(
  chrome: Chrome,
  params: UploadParams,
  { tell, mayPress, signal }: Talk,
): Promise<UploadResult> {
  const { jobId, videoPath, isQuiet } = params
  let latest: UploadProgress = { jobId, status: 'launching', progress: null, errorCode: null }
  function tellProgress(news: Partial<UploadProgress>) {
    latest = { ...latest, errorCode: null, ...news }
    tell({ event: 'progress', params: latest })
  }
  const tellLedger = (phase: UploadLedgerEntry['phase'], postUrl: string | null = null) =>
    tell({ event: 'ledger', params: { jobId, phase, postUrl } })

  if (isQuiet) chrome.keepQuiet()
  chrome.onAsking((isAsking) => tellProgress({ errorCode: isAsking ? 'TikTokPersonNeeded' : null }))
  const studio = new StudioPage(chrome, signal)
  let button: PostButton | undefined
  const post = async () => {
    const account = await openUpload(studio, params)
    await sendFile(studio, videoPath, (progress) => tellProgress({ status: 'uploading', progress }))
    await fillForm(studio, params)
    button = await findPostButton(studio, account.username)
    const since = await siteTime(chrome)
    tellLedger('post_clicked')
    await mayPress
    tellProgress({ status: 'posting', progress: null })
    return { account, since, outcome: await button.press() }
  }
  try {
    const { account, since, outcome } = await chrome.whileOpen(post())
    const { isPosted: isAnswered, postUrl: answered, problem } = outcome
    if (isAnswered) tellLedger('completed', answered)
    const isPosted = (await movesToPosts(chrome)) || isAnswered
    const postUrl = answered ?? (await findPost(chrome, params.caption, since))
    if (postUrl === null && !isPosted) {
      const message = "TikTok doesn't say whether it has posted."
      throw problem ?? new TikTokError('TikTokUploadFailed', message)
    }
    if (postUrl !== answered) tellLedger('completed', postUrl)
    tellProgress({ status: 'completed', progress: 100 })
    return { postUrl, account }
  } catch (thrown) {
    button?.lock()
    const error = await failureOf(thrown, studio)
    const status = error.name === 'TikTokAborted' ? 'cancelled' : 'failed'
    if (!button?.mayHavePosted()) tellLedger(status)
    // A page that never came answers nothing.
    const looked = Promise.race([markersOf(studio), setTimeout(LONGEST_LOOK_MS, [])])
    const present = await chrome.whileOpen(looked).catch(() => [])
    tell({ event: 'diag', params: { jobId, present } })
    tellProgress({ status, progress: null, errorCode: error.name })
    throw error
  }
}

async function failureOf(thrown: unknown, studio: StudioPage) {
  if (studio.chrome.isDeclined()) return new TikTokError('TikTokPersonNeeded')
  if (thrown instanceof TikTokError) {
    const isOfPage = thrown.name !== 'TikTokPageChanged' || (await hasLoaded(studio))
    return isOfPage ? thrown : new TikTokError('TikTokUploadFailed', thrown.message)
  }
  if (studio.chrome.isGone()) return new TikTokError('TikTokBrowserClosed')
  return new TikTokError('TikTokUploadFailed', (thrown as Error).message)
}

/** What a page lacks may not have come through yet. */
function hasLoaded(studio: StudioPage) {
  const { chrome, page } = studio
  const isComplete = page.evaluate(() => {
    const [loading] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
    return document.readyState === 'complete' && !(loading && loading.responseStatus >= 500)
  })
  const answers = siteTime(chrome).then(() => true)
  return chrome
    .whileOpen(Promise.all([isComplete, answers]))
    .then((all) => all.every(Boolean))
    .catch(() => false)
}

/** Opens the page for new videos, if it is that of the right account. Answers which one that is. */
async function openUpload(
  studio: StudioPage,
  { tiktokUserId, tiktokUsername }: Pick<UploadParams, 'tiktokUserId' | 'tiktokUsername'>,
) {
  await studio.open(ADDRESSES.upload)
  await studio.until('field for a file', () => studio.page.$(UPLOAD.file))
  const account = await signedInAccount(studio)
  const { username, userId } = account
  const isWanted =
    tiktokUserId && userId
      ? userId === tiktokUserId
      : tiktokUsername === null || username.toLowerCase() === tiktokUsername.toLowerCase()
  if (isWanted) return account
  throw new TikTokError('TikTokLoginExpired', 'Another account is signed in in its place.')
}

/** Hands over the file, and waits until TikTok has all of it. */
async function sendFile(
  studio: StudioPage,
  videoPath: string,
  onProgress: (percent: number) => void,
) {
  const field = (await studio.page.$(UPLOAD.file)) as ElementHandle<HTMLInputElement> | null
  await field?.uploadFile(videoPath)
  onProgress(0)
  await findForm(studio)
  const { base, name } = parse(videoPath)
  let status = ''
  while (!UPLOAD.isDone.test(status)) {
    const change = async () => {
      const text = (await studio.find(UPLOAD.status))?.text
      const news = text?.replace(text.includes(base) ? base : name, '')
      return news !== status && news
    }
    const changed = await studio.waitFor(change, LONGEST_STANDSTILL_MS)
    if (!changed) throw new TikTokError('TikTokUploadFailed', 'The upload makes no progress.')
    status = changed
    if (UPLOAD.isRefused.test(status)) {
      throw new TikTokError('TikTokUploadFailed', `TikTok: ${status}`, 'VIDEO_REFUSED')
    }
    if (UPLOAD.hasFailed.test(status)) throw new TikTokError('TikTokUploadFailed', status)
    const [, percent] = /(\d+)\s*%/.exec(status) ?? []
    if (percent) onProgress(Number(percent))
  }
}

/** The whole form comes with the file. What it lacks is noticed before the rest of that is sent. */
async function findForm(studio: StudioPage) {
  const isBegun = async () =>
    (await studio.has(UPLOAD.status)) || (await studio.has(POST.waitingButton))
  if (!(await studio.waitFor(isBegun, LONGEST_STANDSTILL_MS))) {
    throw new TikTokError('TikTokUploadFailed', "TikTok's page doesn't take the file.")
  }
  for (const part of [UPLOAD.status, POST.waitingButton]) {
    await studio.until(part.css, () => studio.has(part), LONGEST_DRAWING_MS)
  }
}

/** Waits for the page to go to the list by itself. Whoever leaves it sooner may lose the post. */
function movesToPosts(chrome: Chrome) {
  const isThere = async () => isListOfPosts(chrome.page.url())
  const moved = new StudioPage(chrome).waitFor(isThere, LONGEST_MOVE_MS)
  return chrome.whileOpen(moved).catch(() => false)
}

/** For reports: how far the page had come. */
async function markersOf(studio: StudioPage) {
  const present: string[] = []
  for (const [name, part] of Object.entries(MARKERS)) {
    if (await studio.has(part)) present.push(name)
  }
  return present
}
