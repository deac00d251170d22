/*
 * Draws the intro title as one picture: a veil over the whole frame and, centred on it, a column
 * of title, divider and subtitle. Lengths are shares of the frame's size, so the look scales with
 * the drawing. ShrunkTexts measures the column and lowers a CSS variable that both font sizes
 * read, aiming at 80 % of the frame's height.
 */
import { withWholeLetters } from '../../../../timeline/text/videoFont'
import {
  capitals,
  ShrunkTexts,
  shrinking,
  type TemplateArtProps,
  WholeTitle,
} from '../overlayTemplate'
import type { IntroConfig } from './introConfig'

/** A title in the middle of the dimmed video. */
export function IntroArt({ config, ...frame }: TemplateArtProps<IntroConfig>) {
  // The divider needs a subtitle of more than white space, since it would otherwise part the title
  // from nothing.
  const { title, subtitle, showDivider, colors, scrimOpacity } = config
  // `frame` is everything but the settings, so `state` goes on to WholeTitle, which decides there
  // whether the column and the veil are drawn.
  const { width, height } = frame
  // In a frame 1080 pixels wide, 86.4 rounds to 86 on either side.
  const sideMargin = Math.round(0.08 * width)
  return (
    <WholeTitle {...frame}>
      <div
        style={{
          position: 'absolute',
          inset: 0,
          backgroundColor: colors.scrim,
          opacity: scrimOpacity,
        }}
      />
      <ShrunkTexts
        height={0.8 * height}
        style={{
          position: 'absolute',
          left: sideMargin,
          right: sideMargin,
          top: '50%',
          transform: 'translateY(-50%)',
          display: 'flex',
          flexDirection: 'column',
          alignItems: 'center',
          gap: Math.round(0.022 * height),
          textAlign: 'center',
        }}
      >
        <div
          style={{
            ...capitals(1.08),
            color: colors.title,
            fontSize: shrinking(Math.round(0.058 * height)),
            fontWeight: 900,
            letterSpacing: '0.01em',
          }}
        >
          {withWholeLetters(title)}
        </div>
        {showDivider && subtitle.trim() && (
          <div
            style={{
              width: Math.round(0.16 * width),
              height: Math.max(2, Math.round(0.0016 * height)),
              backgroundColor: colors.subtitle,
              opacity: 0.7,
            }}
          />
        )}
        {subtitle.trim() && (
          <div
            style={{
              ...capitals(1.3),
              color: colors.subtitle,
              fontSize: shrinking(Math.round(0.026 * height)),
              fontWeight: 700,
              letterSpacing: '0.06em',
            }}
          >
            {withWholeLetters(subtitle)}
          </div>
        )}
      </ShrunkTexts>
    </WholeTitle>
  )
}
