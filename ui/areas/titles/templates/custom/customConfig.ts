import {
  clampHoldSec,
  clampNumber,
  clampStartSec,
  isObject,
  textOr,
} from '../../../../../common/configValues'

export interface CustomImageConfig {
  /** Its address; empty until the user has chosen one. */
  image: string
  widthRatio: number
  /** Where its middle lies; all three are fractions of the frame. */
  xRatio: number
  yRatio: number
  /** Clockwise. */
  rotationDeg: number
  opacity: number
  startSec: number
  holdSec: number
}

export function mergeCustomConfig(value: unknown): CustomImageConfig {
  const given = isObject(value) ? value : {}
  return {
    image: textOr(given.image, ''),
    widthRatio: clampNumber(given.widthRatio, 0.05, 1, 0.4),
    xRatio: clampNumber(given.xRatio, 0, 1, 0.5),
    yRatio: clampNumber(given.yRatio, 0, 1, 0.4),
    rotationDeg: clampNumber(given.rotationDeg, -180, 180, 0),
    opacity: clampNumber(given.opacity, 0.1, 1, 1),
    startSec: clampStartSec(given.startSec),
    holdSec: clampHoldSec(given.holdSec),
  }
}
