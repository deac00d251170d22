import type { CaptionSegment } from '../../../../common/speech'
import { capitalizeFirstVi } from '../../../timeline/text/capitalizeFirstVi'
import { isClipVisible, type TextClip, toHundredths } from './textClip'
import type { TextLook } from './textLook'

type Heard = Pick<CaptionSegment, 'text' | 'startSec' | 'endSec'>

/** What was heard in a video, as captions that end with it. Its length may not be known. */
export const captionClipsFromSegments = (
  segments: Heard[],
  durationSec: number | null,
  look: TextLook,
): TextClip[] =>
  segments
    .map(
      (heard): TextClip => ({
        id: crypto.randomUUID(),
        lane: 'caption',
        look,
        text: capitalizeFirstVi(heard.text),
        startSec: toHundredths(Math.max(0, heard.startSec)),
        endSec: toHundredths(Math.min(heard.endSec, durationSec || heard.endSec)),
      }),
    )
    .filter(isClipVisible)
