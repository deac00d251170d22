import type { Page, Protocol } from 'puppeteer-core'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { TikTokError } from '../errors'
import { forgetConnections } from './chrome'
import { ADDRESSES, isPosted, postAnswer, postUrl, refusalIn } from './site'

export interface Outcome {
  /** Without TikTok's word for it, the video may be posted all the same. */
  isPosted: boolean
  postUrl: string | null
  /** What has kept TikTok from saying it. */
  problem?: TikTokError
}

export const UNKNOWN: Outcome = { isPosted: false, postUrl: null }

export interface PostAnswers {
  /** The page has asked TikTok to post. */
  isAsked: boolean
  /** What came of that; a failure only where it is certain that nothing was posted. */
  outcome: Outcome | TikTokError | null
  /** The page may post no more, whatever it tries by itself. */
  isOver: boolean
}

/** What keeps a browser from reaching a site. */
const UNREACHED: Protocol.Network.ErrorReason[] = [
  'InternetDisconnected',
  'NameNotResolved',
  'AddressUnreachable',
  'ConnectionRefused',
]

/** Hears what TikTok answers to the page when that posts. */
export async function hearPostAnswers(page: Page, username: string) {
  const heard: PostAnswers = { isAsked: false, outcome: null, isOver: false }
  /** The requests that TikTok may have obeyed. */
  const unclear = new Set<string>()
  const session = await page.createCDPSession()

  // When an old connection breaks off, the browser sends a request again, and tells only how that went.
  const sent = new Set<string>()
  session.on('Network.requestWillBeSentExtraInfo', ({ requestId }) => sent.add(requestId))

  async function outcomeOf(request: Protocol.Fetch.RequestPausedEvent) {
    const { requestId, networkId, responseErrorReason: problem } = request
    if (problem && UNREACHED.includes(problem) && networkId && !sent.has(networkId)) {
      return new TikTokError('TikTokUploadFailed', `The post never left the computer: ${problem}`)
    }
    const { body, base64Encoded } = await session.send('Fetch.getResponseBody', { requestId })
    const text = Buffer.from(body, base64Encoded ? 'base64' : 'utf8').toString()
    const answer = postAnswer.parse(parseJsonOrNull(text))
    if (!isPosted(answer)) return refusalIn(answer)
    return { isPosted: true, postUrl: postUrl(answer, username) }
  }

  session.on('Fetch.requestPaused', async (request) => {
    const { requestId, responseStatusCode, responseErrorReason } = request
    if (responseStatusCode !== undefined || responseErrorReason !== undefined) {
      const outcome = await outcomeOf(request).catch(() => UNKNOWN)
      if (outcome instanceof TikTokError) unclear.delete(requestId)
      heard.outcome = outcome instanceof TikTokError && unclear.size > 0 ? UNKNOWN : outcome
      if (responseErrorReason !== undefined && unclear.size > 0) heard.isOver = true
    } else if (heard.isOver) {
      session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {})
      return
    } else {
      unclear.add(requestId)
      Object.assign(heard, { isAsked: true, outcome: null })
      await forgetConnections(page.browser()).catch(() => {}) // it matters where the line breaks off
    }
    session.send('Fetch.continueRequest', { requestId }).catch(() => {}) // the page may be gone
  })
  await session.send('Network.enable', { maxTotalBufferSize: 0 })
  const urlPattern = ADDRESSES.posting
  await session.send('Fetch.enable', {
    patterns: [
      { urlPattern, requestStage: 'Request' },
      { urlPattern, requestStage: 'Response' },
    ],
  })
  return heard
}
