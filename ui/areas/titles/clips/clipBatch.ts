import type { CaptionSegment } from '../../../../common/speech'
import { selectedVideoOf, type TitleBatch } from '../work/titleBatch'
import type { ClipScope, TitleVideo } from '../work/titleVideo'
import { captionClipsFromSegments } from './captions'
import { isClipVisible, sortTextClips, type TextClip } from './textClip'
import { adoptLook, type TextLook } from './textLook'

const isCaption = ({ lane }: TextClip) => lane === 'caption'

export const captionsOf = ({ texts }: TitleVideo) => texts.filter(isCaption)

/** Whether any caption of a video says something. */
export const hasCaptions = (video: TitleVideo) => captionsOf(video).some(isClipVisible)

/** What the user has typed is not written anew, nor is a video listened to once more that says nothing. */
export const isCaptionEligible = (video: TitleVideo) =>
  !video.fault && video.captionStage !== 'empty' && !hasCaptions(video)

export const withVideos = (
  batch: TitleBatch,
  isMeant: (video: TitleVideo) => boolean,
  change: (video: TitleVideo) => Partial<TitleVideo>,
): TitleBatch => ({
  ...batch,
  videos: batch.videos.map((video) => (isMeant(video) ? { ...video, ...change(video) } : video)),
})

function inScope(batch: TitleBatch, scope: ClipScope) {
  const selected = selectedVideoOf(batch)
  return (video: TitleVideo) => scope === 'all' || video === selected
}

export const withClips = (batch: TitleBatch, clips: TextClip[]) =>
  withVideos(batch, inScope(batch, 'video'), () => ({ texts: sortTextClips(clips) }))

export function withLookOf(
  batch: TitleBatch,
  { lane, look }: Pick<TextClip, 'lane' | 'look'>,
  scope: ClipScope,
) {
  const next = withVideos(batch, inScope(batch, scope), ({ texts }) => ({
    texts: texts.map((clip) => (clip.lane === lane ? { ...clip, look } : clip)),
  }))
  return lane === 'caption' && scope === 'all' ? { ...next, captionLook: look } : next
}

export const withoutCaptions = (batch: TitleBatch, scope: ClipScope) =>
  withVideos(batch, inScope(batch, scope), ({ texts }) => ({
    texts: texts.filter((clip) => !isCaption(clip)),
    captionStage: 'idle',
  }))

/** Of new captions: that of those which the video has, or else of all others. */
export const captionLookOf = (captionLook: TextLook, video: TitleVideo) =>
  captionsOf(video)[0]?.look ?? captionLook

/** Puts what was heard in a video in place of its captions. */
export const withCaptions = (batch: TitleBatch, id: string, segments: CaptionSegment[]) =>
  withVideos(
    batch,
    (video) => video.id === id,
    (video) => {
      const look = captionLookOf(batch.captionLook, video)
      const captions = captionClipsFromSegments(segments, video.durationSec, look)
      const others = video.texts.filter((clip) => !isCaption(clip))
      return {
        texts: sortTextClips([...captions, ...others]),
        captionStage: captions.length > 0 ? 'idle' : 'empty',
      }
    },
  )

/** Captions get the look that was saved with a design. */
export function withSavedLook(batch: TitleBatch, look: TextLook): TitleBatch {
  const next = withVideos(
    batch,
    () => true,
    ({ texts }) => ({
      texts: texts.map((clip) =>
        isCaption(clip) ? { ...clip, look: adoptLook(clip.look, look) } : clip,
      ),
    }),
  )
  return { ...next, captionLook: adoptLook(next.captionLook, look) }
}
