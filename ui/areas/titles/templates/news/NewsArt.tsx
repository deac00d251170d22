/*
 * Draws the news title: a small label above a bar whose left border takes the label's colour. The
 * chosen position places the two together, and their sizes are shares of the frame's. Only the
 * headline shrinks when it is too long; the label keeps its size and stays on one line.
 */
import { withWholeLetters } from '../../../../timeline/text/videoFont'
import {
  capitals,
  ShrunkTexts,
  shrinking,
  type TemplateArtProps,
  WholeTitle,
} from '../overlayTemplate'
import { standingAt } from '../titlePosition'
import type { NewsConfig } from './newsConfig'

/** A headline on a bar, under a small label. */
export function NewsArt({ config, ...frame }: TemplateArtProps<NewsConfig>) {
  // A label of white space only is left out, while the bar is drawn even under an empty headline.
  const { tag, headline, colors } = config
  const { width, height } = frame
  const tagFont = Math.round(0.022 * height)
  // This is the headline's largest size. The bar's padding is reckoned from it and stays the same
  // when the letters shrink.
  const headlineFont = Math.round(0.032 * height)
  const borderRadius = Math.max(2, Math.round(0.005 * height))
  // Padding above and beside a text, as shares of its font. At a height of 1920 the label's font
  // is 42, and pad(42, 0.32) gives "13px 29px".
  const pad = (font: number, above: number) =>
    `${Math.round(above * font)}px ${Math.round(0.7 * font)}px`
  return (
    <WholeTitle {...frame}>
      <div
        style={{
          ...standingAt(config.position, Math.round(0.05 * width), Math.round(0.06 * height)),
          display: 'flex',
          flexDirection: 'column',
          alignItems: 'flex-start',
          gap: Math.round(0.012 * height),
        }}
      >
        {tag.trim() && (
          <div
            style={{
              padding: pad(tagFont, 0.32),
              borderRadius,
              backgroundColor: colors.tagBg,
              color: colors.tagText,
              fontSize: tagFont,
              fontWeight: 900,
              lineHeight: 1,
              letterSpacing: '0.08em',
              textTransform: 'uppercase',
              whiteSpace: 'nowrap',
            }}
          >
            {withWholeLetters(tag)}
          </div>
        )}
        <div
          style={{
            width: '100%',
            padding: pad(headlineFont, 0.55),
            borderLeft: `${Math.max(3, Math.round(0.011 * width))}px solid`,
            borderColor: colors.tagBg,
            borderRadius,
            backgroundColor: colors.headlineBg,
          }}
        >
          <ShrunkTexts
            height={0.7 * height}
            style={{
              ...capitals(1.18),
              color: colors.headlineText,
              fontSize: shrinking(headlineFont),
              fontWeight: 800,
              letterSpacing: '0.01em',
            }}
          >
            {withWholeLetters(headline)}
          </ShrunkTexts>
        </div>
      </div>
    </WholeTitle>
  )
}
