/*
 * Makes copy in two ways for the same kinds: an instruction for a language model, or a Vietnamese
 * draft that puts the user's words into fixed sentences. For a draft the prompt is cut into
 * phrases; the first, shortened, is the topic, and the short ones become hashtags. A kind whose
 * draft is null can't be done without a model, and the route refuses it.
 */
import type { AiCopyKind } from '../../common/assistant'
import { withoutAccents } from './withoutAccents'

/** What a language model is told before the user's own words. */
const TASKS: Record<AiCopyKind, string> = {
  caption:
    'Write one caption for the post, of two or three short lines, ending in a call to action and three to five hashtags.',
  hook: 'Write five opening lines for the first three seconds, of at most twelve words each, one a line.',
  hashtags: 'Write ten to fifteen hashtags in one line, from the narrow topic to the broad one.',
  script:
    'Write what is said in a video of 30 to 45 seconds: the hook, the problem, the product, the proof and the call to action, one short sentence a line.',
  ideas: 'Write five ideas for videos, one a line: what is seen, and what is said first.',
  rewrite:
    'Rewrite the text so that it is easy to say aloud and to read on a phone. Keep its meaning and its length.',
}

export const copyInstruction = (kind: AiCopyKind) =>
  [
    'You write Vietnamese copy for people who sell through short vertical videos on TikTok.',
    TASKS[kind],
    'Use only facts that the user gives: never invent a price, a result or a promise.',
    'Answer with the text alone, without an introduction, quotes or markdown.',
  ].join(' ')

const LONGEST_TOPIC = 80

/**
 * A dot or comma before a digit doesn't split, so that prices stay whole: "Giá 1.500, rẻ" gives
 * "Giá 1.500" and "rẻ".
 */
const phrasesOf = (prompt: string) =>
  prompt
    .split(/[\n;!?#]|[.,](?!\d)/)
    .map((phrase) => phrase.trim())
    .filter(Boolean)

/** What it is about, in few words: the beginning of what the user wrote. */
function topicOf(prompt: string) {
  // A prompt of nothing but separators has no phrases, and the topic is then empty.
  const [start = ''] = phrasesOf(prompt)
  if (start.length <= LONGEST_TOPIC) return start
  // The cut may fall within a word, so what follows the last space goes too. Without a space, all
  // 80 characters stay.
  return start.slice(0, LONGEST_TOPIC).replace(/\s+\S*$/, '')
}

function hashtagsOf(prompt: string) {
  const phrases = phrasesOf(prompt).map((phrase) =>
    withoutAccents(phrase)
      .toLowerCase()
      .replace(/[^a-z\d]/g, ''),
  )
  // "Áo thun 99k" becomes "aothun99k". A phrase of digits alone, such as "99.000", is dropped, and
  // so is one that is longer than 30 characters once joined, as whole sentences are.
  const own = phrases.filter((tag) => tag !== '' && tag.length <= 30 && !/^\d+$/.test(tag))
  // The set keeps the first of equal tags, so the user's own stay in front and a fixed one isn't
  // repeated.
  return [...new Set([...own, 'tiktokshop', 'muasam', 'xuhuong'])].map((tag) => `#${tag}`).join(' ')
}

/** Simple drafts, for a service without a language model. They say nothing that the user hasn't said. */
export const COPY_DRAFTS: Record<AiCopyKind, ((prompt: string) => string) | null> = {
  caption: (prompt) =>
    `${topicOf(prompt)}\nXem hết video rồi bấm giỏ hàng nhé!\n${hashtagsOf(prompt)}`,
  hook: (prompt) => {
    const topic = topicOf(prompt)
    return [
      `Khoan lướt đã: ${topic}`,
      `Bạn đang tìm ${topic}? Xem hết video này nhé.`,
      `Trước khi mua ${topic}, hãy xem cái này.`,
    ].join('\n')
  },
  hashtags: hashtagsOf,
  script: (prompt) =>
    [
      `Bạn đang tìm ${topicOf(prompt)}? Xem hết video này nhé.`,
      ...phrasesOf(prompt),
      'Thích thì bấm giỏ hàng bên dưới, còn phân vân thì hỏi mình ở phần bình luận.',
    ].join('\n'),
  ideas: (prompt) => {
    const topic = topicOf(prompt)
    return [
      `Mở hộp: quay cận cảnh ${topic}, nói điều đầu tiên bạn nhận ra.`,
      `Trước và sau: cùng một góc quay, không có và có ${topic}.`,
      `Trả lời bình luận: chọn một câu khách hay hỏi về ${topic}.`,
      `Một ngày dùng thử: ${topic} từ sáng đến tối.`,
      `Ba điều nên biết trước khi mua ${topic}.`,
    ].join('\n')
  },
  rewrite: null,
}
