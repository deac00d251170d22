/*
 * Names the heights at which a title can stand, and turns stored values and margins into such a
 * place.
 */
import type { CSSProperties } from 'react'

export const TITLE_POSITIONS = ['top', 'center', 'bottom'] as const
export type TitlePosition = (typeof TITLE_POSITIONS)[number]

/**
 * Only an exact match counts: 'bottom' stays, while 'Bottom', 5 or null give the fallback.
 */
export const positionOr = (value: unknown, fallback: TitlePosition): TitlePosition =>
  TITLE_POSITIONS.find((position) => position === value) ?? fallback

/** Where a part of a title stands between margins in pixels. */
export const standingAt = (
  position: TitlePosition,
  side: number,
  margin: number,
): CSSProperties => ({
  position: 'absolute',
  left: side,
  right: side,
  ...(position === 'top' && { top: margin }),
  ...(position === 'center' && { top: '50%', transform: 'translateY(-50%)' }),
  ...(position === 'bottom' && { bottom: margin }),
})
