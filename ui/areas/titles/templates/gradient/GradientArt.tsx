/*
 * Draws a headline on a block of colour at the foot of the frame, which fades in from transparent
 * at its top edge. The layers are stacked in the order they are written: gradient, grain, the
 * optional picture, then the accent bar with the text. `gradientLayout` computes the measures they
 * share, so text and picture both start where the fade ends.
 */
import { withWholeLetters } from '../../../../timeline/text/videoFont'
import { hexColor, svgAddress } from '../drawings'
import {
  capitals,
  GivenImage,
  ShrunkTexts,
  shrinking,
  type TemplateArtProps,
  WholeTitle,
} from '../overlayTemplate'
import type { GradientConfig } from './gradientConfig'
import grain from './grain.svg?raw'

/** A block of colour that rises out of the foot of the video, with a headline on it. */
export function GradientArt({ config, ...frame }: TemplateArtProps<GradientConfig>) {
  // Hiding the accent bar removes only its colour. The element keeps its width, so the text
  // doesn't move or wrap differently when the bar is switched.
  const { colors, showAccentBar, figure } = config
  const { width, height } = frame
  const layout = gradientLayout(width, height, config.gradientHeightRatio)
  const { sideMargin, fade, textTop, accentBarWidth, accentBarGap } = layout
  // Shared by the gradient and the grain, so the two cover the same area. The isolated parent
  // keeps the overlay blending of the grain within this title, away from what lies behind it.
  const block = { position: 'absolute', inset: `${layout.blockTop}px 0 0` } as const
  // Both go into a CSS string, so they are first reduced to six hex digits; anything else becomes
  // black.
  const [top, bottom] = [hexColor(colors.gradientTop), hexColor(colors.gradientBottom)]
  return (
    <WholeTitle {...frame}>
      <div style={{ position: 'absolute', inset: 0, isolation: 'isolate' }}>
        <div
          style={{
            ...block,
            background: `linear-gradient(in oklab, transparent, ${top} ${fade}%, ${bottom} ${100 - fade}%)`,
          }}
        />
        <div
          style={{
            ...block,
            background: `url("${svgAddress(grain)}")`,
            mixBlendMode: 'overlay',
            opacity: 0.08,
          }}
        />
        {figure && (
          <GivenImage
            src={figure}
            style={{
              position: 'absolute',
              left: sideMargin,
              top: textTop,
              width: width - 2 * sideMargin,
              height: height - textTop,
              objectFit: 'contain',
              opacity: 0.45,
            }}
          />
        )}
        <div
          style={{
            position: 'absolute',
            top: textTop,
            left: sideMargin,
            right: sideMargin,
            display: 'flex',
            gap: accentBarGap,
          }}
        >
          <div
            style={{
              flex: 'none',
              width: accentBarWidth,
              backgroundColor: showAccentBar ? colors.accentBar : undefined,
            }}
          />
          <ShrunkTexts
            height={height - textTop - sideMargin}
            style={{
              ...capitals(1.3),
              flex: 1,
              minWidth: 0,
              color: colors.text,
              fontSize: shrinking(layout.textFont),
              fontWeight: 900,
              letterSpacing: '0.01em',
            }}
          >
            {withWholeLetters(config.text)}
          </ShrunkTexts>
        </div>
      </div>
    </WholeTitle>
  )
}

/** In pixels, but for `fade`, which is in per cent of the block. */
function gradientLayout(width: number, height: number, ratio: number) {
  // With 1080 by 1920 and a ratio of 0.4, the block is 768 high and starts at 1152. Its fade is
  // 154, about 20%, so the text starts at 1306 and has 1920 - 1306 - 54 = 560 pixels of height.
  const blockHeight = Math.round(height * ratio)
  const fadeHeight = Math.round(0.2 * blockHeight)
  const blockTop = height - blockHeight
  // `fade` is computed from the rounded heights, so the gradient reaches its top colour right at
  // `textTop`. The accent bar is at least 2 pixels wide, or it would nearly vanish in small
  // previews: at a width of 100 its share rounds to 1.
  return {
    blockTop,
    fade: (fadeHeight / blockHeight) * 100,
    textTop: blockTop + fadeHeight,
    sideMargin: Math.round(0.05 * width),
    accentBarWidth: Math.max(2, Math.round(0.012 * width)),
    accentBarGap: Math.round(0.025 * width),
    textFont: Math.round(0.028 * height),
  }
}
