import { parse } from 'node:path'
import type { ElementHandle } from 'puppeteer-core'
import type { UploadLedgerEntry, UploadProgress, UploadResult } from '../../../../common/tiktok'
import { TikTokError } from '../errors'
import type { SidecarEvent, UploadParams } from '../protocol'
import { signedInName } from './account'
import type { Chrome } from './chrome'
import { findPost, siteTime } from './findPost'
import { fillForm } from './form'
import { findPostButton, type PostButton } from './postButton'
import { StudioPage } from './StudioPage'
import { ADDRESSES, isListOfPosts, MARKERS, UPLOAD } from './site'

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

/** Posts one video. What is told to the ledger is certain: `failed` means that nothing was posted. */
export async function postVideo(
  chrome: Chrome,
  params: UploadParams,
  { tell, mayPress, signal }: Talk,
): Promise<UploadResult> {
  const { jobId, tiktokUsername, videoPath } = params
  const tellProgress = (news: Partial<UploadProgress> & Pick<UploadProgress, 'status'>) =>
    tell({ event: 'progress', params: { jobId, progress: null, errorCode: null, ...news } })
  const tellLedger = (phase: UploadLedgerEntry['phase'], postUrl: string | null = null) =>
    tell({ event: 'ledger', params: { jobId, phase, postUrl } })

  const studio = new StudioPage(chrome, signal)
  let button: PostButton | undefined
  const post = async () => {
    const username = await openUpload(studio, tiktokUsername)
    await sendFile(studio, videoPath, (progress) => tellProgress({ status: 'uploading', progress }))
    await fillForm(studio, params)
    button = await findPostButton(studio, username)
    const since = await siteTime(studio)
    tellLedger('post_clicked')
    await mayPress
    tellProgress({ status: 'posting' })
    return { since, ...(await button.press()) }
  }
  try {
    const { since, isPosted: isAnswered, postUrl: answered } = await chrome.whileOpen(post())
    if (isAnswered) tellLedger('completed', answered)
    const isPosted = (await movesToPosts(chrome)) || isAnswered
    const postUrl = answered ?? (await findPost(chrome, params.caption, since))
    if (postUrl === null && !isPosted) {
      throw new TikTokError('TikTokUploadFailed', "TikTok doesn't say whether it has posted.")
    }
    if (postUrl !== answered) tellLedger('completed', postUrl)
    tellProgress({ status: 'completed', progress: 100 })
    return { postUrl }
  } catch (thrown) {
    const error = failureOf(thrown, chrome)
    const status = error.name === 'TikTokAborted' ? 'cancelled' : 'failed'
    if (!button?.mayHavePosted()) tellLedger(status)
    const present = await chrome.whileOpen(markersOf(studio)).catch(() => [])
    tell({ event: 'diag', params: { jobId, present } })
    tellProgress({ status, errorCode: error.name })
    throw error
  }
}

function failureOf(thrown: unknown, chrome: Chrome) {
  if (thrown instanceof TikTokError) return thrown
  if (chrome.isGone()) return new TikTokError('TikTokBrowserClosed')
  return new TikTokError('TikTokUploadFailed', (thrown as Error).message)
}

/** Opens the page for new videos, if it is that of the right account. Answers the account's name. */
async function openUpload(studio: StudioPage, wanted: string | null) {
  await studio.open(ADDRESSES.upload)
  await studio.until('field for a file', () => studio.page.$(UPLOAD.file))
  const username = await signedInName(studio)
  if (wanted !== null && username.toLowerCase() !== wanted.toLowerCase()) {
    throw new TikTokError('TikTokLoginExpired', 'Another account is signed in in its place.')
  }
  return username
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
  const { base, name } = parse(videoPath)
  let status = ''
  while (!UPLOAD.isDone.test(status)) {
    const change = async () => {
      const text = (await studio.find(UPLOAD.status))?.text.replace(base, '').replace(name, '')
      return text !== status && text
    }
    status = await studio.until('progress of the upload', change, LONGEST_STANDSTILL_MS)
    if (UPLOAD.isRefused.test(status)) {
      throw new TikTokError('TikTokUploadFailed', `TikTok: ${status}`, 'VIDEO_REFUSED')
    }
    if (UPLOAD.hasFailed.test(status)) throw new TikTokError('TikTokUploadFailed', status)
    const [, percent] = /(\d+)\s*%/.exec(status) ?? []
    if (percent) onProgress(Number(percent))
  }
}

/** Waits for the page to go to the list by itself. Whoever leaves it sooner may lose the post. */
function movesToPosts(chrome: Chrome) {
  const isThere = async () => isListOfPosts(chrome.page.url())
  const moved = new StudioPage(chrome).until('list of posts', isThere, LONGEST_MOVE_MS)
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
