/*
 * Draws the torn title from three parts, of which `state` picks the ones to show. They are painted
 * in a fixed order, strip, slogan, box, and take their measures from one tornLayout of the frame.
 * Slogan and box stand in the same place, one after the other. As boxWipeProgress grows, the box
 * is cut off along a tear, and a fringe of paper follows the edge.
 */
import type { CSSProperties } from 'react'
import { TEAR, tornLayout } from '../../../../../common/titles/tornTitle'
import { withWholeLetters } from '../../../../timeline/text/videoFont'
import {
  capitals,
  GivenImage,
  OverlayGround,
  ShrunkTexts,
  shrinking,
  type TemplateArtProps,
} from '../overlayTemplate'
import { fringeOfTear, keptByTear } from './tear'
import type { TornConfig } from './tornConfig'
import { TORN_DEFAULT_FIGURE, tornBand, tornBox } from './tornPaper'

/**
 * 'A' shows the strip with the box, 'B' the strip with the slogan; 'band', 'slogan' and 'boxFull'
 * show one part alone. A state in none of the lists leaves the ground empty.
 */
const BAND_STATES = ['A', 'B', 'band']
const SLOGAN_STATES = ['B', 'slogan']
const BOX_STATES = ['A', 'boxFull']

/** A paper strip along the bottom; on it a torn box with the texts, or the slogan that follows it. */
export function TornArt(props: TemplateArtProps<TornConfig>) {
  // Without a progress the box is whole: at 0 it gets no clip path and no fringe.
  const { state, config, width, height, boxWipeProgress = 0 } = props
  const part = { config, layout: tornLayout(width, height) }
  return (
    <OverlayGround width={width} height={height}>
      {BAND_STATES.includes(state) && <Band {...part} />}
      {SLOGAN_STATES.includes(state) && <Slogan {...part} />}
      {BOX_STATES.includes(state) && <Box {...part} torn={boxWipeProgress} />}
    </OverlayGround>
  )
}

interface PartProps {
  config: TornConfig
  layout: ReturnType<typeof tornLayout>
}

/**
 * The strip and the built-in doodles both hang from this corner, the doodles on top because they
 * come later.
 */
const AT_BOTTOM: CSSProperties = { position: 'absolute', left: 0, bottom: 0 }

/** The slogan stands where the box was. */
const inBoxPlace = ({ sideMargin, boxBottom }: PartProps['layout']): CSSProperties => ({
  position: 'absolute',
  left: sideMargin,
  right: sideMargin,
  bottom: boxBottom,
})

/**
 * The user's own figure is fitted without distortion into the pink part between the side margins,
 * and is faint so that it stays in the background. With a margin of 50 its width is the frame's
 * less 100 pixels.
 */
const Band = ({ config, layout: { sideMargin, bandPinkHeight } }: PartProps) => (
  <>
    <img alt="" src={tornBand(config.colors.bandFill)} style={AT_BOTTOM} />
    {config.bandFigure === '' ? (
      <img alt="" src={TORN_DEFAULT_FIGURE} style={AT_BOTTOM} />
    ) : (
      <GivenImage
        src={config.bandFigure}
        style={{
          position: 'absolute',
          left: sideMargin,
          bottom: 0,
          width: `calc(100% - ${2 * sideMargin}px)`,
          height: bandPinkHeight,
          objectFit: 'contain',
          objectPosition: 'bottom',
          opacity: 0.45,
        }}
      />
    )}
  </>
)

/**
 * One line with letters is enough for the slogan to be drawn; the other then stays as an empty
 * row. When both are blank nothing is returned, so that the ground is truly empty in the state
 * 'slogan'.
 */
function Slogan({ config: { bannerLine1, bannerLine2, colors }, layout }: PartProps) {
  const { bandPinkHeight, boxBottom, bandHeadlinePadTop, bannerFont } = layout
  if (`${bannerLine1}${bannerLine2}`.trim() === '') return null
  return (
    <div
      style={{
        ...inBoxPlace(layout),
        height: bandPinkHeight - boxBottom,
        paddingTop: bandHeadlinePadTop,
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        gap: Math.round(bannerFont * 0.25),
        color: colors.bannerText,
        fontSize: bannerFont,
        fontWeight: 900,
        letterSpacing: '0.02em',
        textAlign: 'center',
        overflowWrap: 'anywhere',
      }}
    >
      <div style={capitals(1.15)}>{withWholeLetters(bannerLine1)}</div>
      <div style={capitals(1.15)}>{withWholeLetters(bannerLine2)}</div>
    </div>
  )
}

/** `torn` is how much of it is gone, from its right. */
function Box({
  config: { title, description, colors },
  layout,
  torn,
}: PartProps & { torn: number }) {
  // The texts have the box's height less the padding above and below: 400 with a padding of 30
  // would leave 340. Title and description shrink together, by the same factor, since both sizes
  // read one variable.
  const { boxHeight, boxPadding, titleFont, descFont } = layout
  // Shared by the box and its fringe: their clip paths are in percent, so the two edges only meet
  // if both elements have the same rectangle.
  const place = { ...inBoxPlace(layout), height: boxHeight }
  // Blank texts take away the paper and the fringe too, not just the letters.
  if (`${title}${description}`.trim() === '') return null
  return (
    <>
      <div style={{ ...place, padding: boxPadding, clipPath: keptByTear(torn) }}>
        <img
          alt=""
          src={tornBox(colors.boxFill)}
          style={{ position: 'absolute', inset: 0, height: '100%' }}
        />
        <ShrunkTexts
          height={boxHeight - 2 * boxPadding}
          style={{
            position: 'relative',
            display: 'flex',
            flexDirection: 'column',
            gap: Math.round(boxPadding * 0.5),
            overflowWrap: 'anywhere',
          }}
        >
          <div
            style={{
              color: colors.title,
              fontSize: shrinking(titleFont),
              fontWeight: 900,
              letterSpacing: '0.01em',
              ...capitals(1.05),
            }}
          >
            {withWholeLetters(title)}
          </div>
          <div
            style={{
              color: colors.description,
              fontSize: shrinking(descFont),
              fontWeight: 700,
              lineHeight: 1.3,
              whiteSpace: 'pre-line',
            }}
          >
            {withWholeLetters(description)}
          </div>
        </ShrunkTexts>
      </div>
      {torn > 0 && (
        <div style={{ ...place, backgroundColor: TEAR.paper, clipPath: fringeOfTear(torn) }} />
      )}
    </>
  )
}
