/*
 * Draws a viewer's comment as a card: avatar at the left, name and comment in the middle, a heart
 * with the like count at the right. `commentLayout` first turns the frame size and the two scales
 * of the config into pixels, and the elements then take their sizes from it. The name and the
 * comment can shrink to fit the height of the frame; avatar, heart and like count keep their
 * sizes.
 */
import { withWholeLetters } from '../../../../timeline/text/videoFont'
import {
  GivenImage,
  ShrunkTexts,
  shrinking,
  type TemplateArtProps,
  WholeTitle,
} from '../overlayTemplate'
import { standingAt } from '../titlePosition'
import { type CommentConfig, commentInitial } from './commentConfig'

/** What a viewer has written, as a card on the video. */
export function CommentArt({ config, ...frame }: TemplateArtProps<CommentConfig>) {
  // A name or like count of nothing but spaces is left out together with its element, so no empty
  // row or lone heart remains. The comment has no such check.
  const { username, comment, likeCount, colors } = config
  const layout = commentLayout(frame.width, frame.height, config)
  // The texts may be as tall as the frame less the outer margin and the padding, both above and
  // below. In a frame of 1080 by 1920 at scale 1 that is 1920 - 2 * (192 + 42) = 1452 pixels.
  const { sideMargin, vMargin, padding, radius, gap, heartSize } = layout
  return (
    <WholeTitle {...frame}>
      <div
        style={{
          ...standingAt(config.position, sideMargin, vMargin),
          display: 'flex',
          alignItems: 'flex-start',
          gap,
          padding,
          borderRadius: radius,
          backgroundColor: colors.bubbleBg,
          boxShadow: '0 8px 30px rgb(0 0 0 / 28%)',
        }}
      >
        <Avatar config={config} size={layout.avatarSize} />
        <ShrunkTexts
          height={frame.height - 2 * (vMargin + padding)}
          style={{
            flex: 1,
            minWidth: 0,
            display: 'flex',
            flexDirection: 'column',
            gap: Math.round(0.25 * padding),
            overflowWrap: 'anywhere',
          }}
        >
          {username.trim() && (
            <div
              style={{
                color: colors.username,
                fontSize: shrinking(layout.usernameFont),
                fontWeight: 700,
                lineHeight: 1.1,
                letterSpacing: '0.01em',
              }}
            >
              {withWholeLetters(username)}
            </div>
          )}
          <div
            style={{
              color: colors.text,
              fontSize: shrinking(layout.commentFont),
              fontWeight: 600,
              lineHeight: 1.32,
              whiteSpace: 'pre-line',
            }}
          >
            {withWholeLetters(comment)}
          </div>
        </ShrunkTexts>
        {likeCount.trim() && (
          <div style={{ flex: 'none', textAlign: 'center' }}>
            <svg
              aria-hidden="true"
              viewBox="0 0 24 24"
              width={heartSize}
              height={heartSize}
              fill={colors.avatar}
              style={{ display: 'block', margin: 'auto' }}
            >
              <path d="M12 21.35l-1.45-1.32C5.4 15.36 2 12.28 2 8.5 2 5.42 4.42 3 7.5 3c1.74 0 3.41.81 4.5 2.09C13.09 3.81 14.76 3 16.5 3 19.58 3 22 5.42 22 8.5c0 3.78-3.4 6.86-8.55 11.54L12 21.35z" />
            </svg>
            <div
              style={{
                marginTop: Math.round(0.2 * padding),
                color: colors.username,
                fontSize: layout.likeFont,
                fontWeight: 600,
                lineHeight: 1,
              }}
            >
              {likeCount}
            </div>
          </div>
        )}
      </div>
    </WholeTitle>
  )
}

/**
 * A circle with the user's picture cropped to fill it, or, without a picture, the initial of the
 * name. The background colour is also that of the heart on the card.
 */
function Avatar({ config, size }: { config: CommentConfig; size: number }) {
  const { avatarImage, colors, username } = config
  return (
    <div
      style={{
        flex: 'none',
        width: size,
        height: size,
        display: 'grid',
        placeItems: 'center',
        overflow: 'hidden',
        borderRadius: '50%',
        backgroundColor: colors.avatar,
        color: '#FFFFFF',
        fontSize: Math.round(0.5 * size),
        fontWeight: 800,
        lineHeight: 1,
      }}
    >
      {avatarImage ? (
        <GivenImage src={avatarImage} style={{ width: size, height: size, objectFit: 'cover' }} />
      ) : (
        commentInitial(username)
      )}
    </div>
  )
}

/** In pixels. */
function commentLayout(width: number, height: number, { bubbleScale, textScale }: CommentConfig) {
  // The card takes 88% of the width at scale 1 and never more than 96%, a cap it meets at a scale
  // of about 1.09. For a width of 1080, scale 1 gives 950.4 and side margins of 65; scale 1.2
  // would give 1140, so it is cut to 1036.8 with margins of 22.
  const cardWidth = Math.min(0.96 * width, 0.88 * width * bubbleScale)
  // Sizes are shares of the height, so the card looks the same in a small preview and in the full
  // video. `scale` is passed for texts only: at a height of 1920 the comment is 58 pixels, and 92
  // with a `textScale` of 1.6, while padding and avatar don't change.
  const sized = (share: number, scale = 1) => Math.round(share * height * bubbleScale * scale)
  return {
    sideMargin: Math.round((width - cardWidth) / 2),
    vMargin: Math.round(0.1 * height),
    padding: sized(0.022),
    radius: sized(0.02),
    avatarSize: sized(0.052),
    gap: Math.round(0.03 * width * bubbleScale),
    usernameFont: sized(0.019, textScale),
    commentFont: sized(0.03, textScale),
    likeFont: sized(0.017, textScale),
    heartSize: sized(0.024),
  }
}
