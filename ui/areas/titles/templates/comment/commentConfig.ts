/*
 * Defines the settings of a comment title and makes a complete config from whatever was stored.
 * `mergeCommentConfig` fills gaps and limits numbers, so the drawing code needs no defaults of its
 * own.
 */
import {
  clampHoldSec,
  clampNumber,
  clampStartSec,
  isObject,
  textOr,
} from '../../../../../common/configValues'
import { positionOr, type TitlePosition } from '../titlePosition'

export interface CommentConfig {
  username: string
  /** The address of a picture; empty for the first letter of the name. */
  avatarImage: string
  comment: string
  likeCount: string
  position: TitlePosition
  bubbleScale: number
  /** Of the texts, on top of `bubbleScale`. */
  textScale: number
  colors: typeof COMMENT_COLORS
  startSec: number
  holdSec: number
}

export const COMMENT_COLORS = {
  bubbleBg: '#FFFFFF',
  username: '#6B7280',
  text: '#111827',
  avatar: '#FE2C55',
}

/**
 * Takes any value; one that isn't an object counts as empty and gives the defaults. Fields not
 * named here are kept by the spread, which must come first so that the checked values win. Colours
 * are merged one by one, so a config with a single colour gets the others from `COMMENT_COLORS`.
 */
export function mergeCommentConfig(value: unknown): CommentConfig {
  const given = isObject(value) ? value : {}
  return {
    ...given,
    username: textOr(given.username, '@nguoixem'),
    avatarImage: textOr(given.avatarImage, ''),
    comment: textOr(given.comment, 'Khoan đã, cái này thật hay đùa vậy trời 😳'),
    likeCount: textOr(given.likeCount, '1.2K'),
    position: positionOr(given.position, 'bottom'),
    bubbleScale: clampNumber(given.bubbleScale, 0.6, 1.2, 1),
    textScale: clampNumber(given.textScale, 0.7, 1.6, 1),
    colors: { ...COMMENT_COLORS, ...(isObject(given.colors) ? given.colors : {}) },
    startSec: clampStartSec(given.startSec),
    holdSec: clampHoldSec(given.holdSec),
  }
}

/** Stands for the picture of who comments. */
export function commentInitial(username: string): string {
  const [first = '?'] = username.replace(/^@/, '').trim()
  return first.toLocaleUpperCase('vi')
}
