import type { Page } from 'puppeteer-core'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { ADDRESSES, type PostAnswer, postAnswer } from './site'

export interface PostAnswers {
  /** The page has asked TikTok to post. Without an answer, nobody knows whether it did. */
  isAsked: boolean
  /** No answer will come any more. */
  isLost: boolean
  answer: PostAnswer | null
}

/** Hears what TikTok answers to the page when that posts. */
export async function hearPostAnswers(page: Page) {
  const heard: PostAnswers = { isAsked: false, isLost: false, answer: null }
  const session = await page.createCDPSession()
  session.on(
    'Fetch.requestPaused',
    async ({ requestId, responseStatusCode, responseErrorReason }) => {
      if (responseStatusCode === undefined && responseErrorReason === undefined) {
        Object.assign(heard, { isAsked: true, isLost: false, answer: null })
      } else {
        const body = await session
          .send('Fetch.getResponseBody', { requestId })
          .then(({ body, base64Encoded }) => Buffer.from(body, base64Encoded ? 'base64' : 'utf8'))
          .catch(() => '')
        heard.answer = postAnswer.safeParse(parseJsonOrNull(String(body))).data ?? null
        heard.isLost = heard.answer === null
      }
      session.send('Fetch.continueRequest', { requestId }).catch(() => {}) // the page may be gone
    },
  )
  const urlPattern = ADDRESSES.posting
  await session.send('Fetch.enable', {
    patterns: [
      { urlPattern, requestStage: 'Request' },
      { urlPattern, requestStage: 'Response' },
    ],
  })
  return heard
}
