/*
 * Turns the reason for a refusal into an answer with a message in the language of the request. A
 * reason is a key of the Vietnamese texts, so callers can't name one that has no text. The status
 * tells a lacking membership from all other reasons.
 */
import type { Context } from 'hono'
import { languageOf } from '../pages/layout'

/**
 * Its keys are the list of reasons: a new one starts here, and the type of `en` then demands its
 * translation.
 */
const vi = {
  notCollaborator: 'Bạn chưa phải là cộng tác viên.',
  cannotApply: 'Bạn đã là cộng tác viên, không cần đăng ký nữa.',
  email: 'Hãy nhập một địa chỉ email đúng dạng.',
  notBelow: 'Người này không còn trong tuyến của bạn.',
  noInvite: 'Lời mời này không còn nữa: có thể người đó đã đăng ký.',
  alreadyIn: 'Người này đã là cộng tác viên.',
  aboveYou: 'Bạn không thể thêm chính mình hoặc người ở tuyến trên của mình.',
  tooDeep: 'Tuyến đã đủ số cấp nên không thể thêm người này.',
  rateTooHigh: 'Mức hoa hồng này cao hơn mức của người ở ngay trên.',
  rateTooLow: 'Mức hoa hồng này thấp hơn mức của người ở tuyến dưới họ.',
  nothingLeft:
    'Không còn hoa hồng nào để rút. Hãy xem lịch sử rút tiền: có thể yêu cầu trước đã được gửi.',
}

/**
 * Tests look for parts of these sentences, such as 'higher' or 'above you', so a new wording may
 * have to change there too.
 */
const en: typeof vi = {
  notCollaborator: 'You are not a collaborator yet.',
  cannotApply: 'You are a collaborator already and need not apply.',
  email: 'Enter a valid email address.',
  notBelow: 'This person is no longer in your network.',
  noInvite: 'This invite is gone: they may have signed up.',
  alreadyIn: 'This person is a collaborator already.',
  aboveYou: 'You can add neither yourself nor somebody above you.',
  tooDeep: 'The network has no room for another level, so this person can’t be added here.',
  rateTooHigh: 'This rate is higher than that of the person directly above.',
  rateTooLow: 'This rate is lower than that of somebody below them.',
  nothingLeft:
    'There is no commission left to withdraw. Look at the withdrawal history: an earlier request may have been sent.',
}

const texts = { vi, en }

/** The application shows the message as it is. That 404 is only for those who are no collaborators. */
export const refuse = (c: Context, reason: keyof typeof vi) =>
  c.json({ message: texts[languageOf(c)][reason] }, reason === 'notCollaborator' ? 404 : 409)
