/*
 * Holds sets of timed texts and lays one of them over a document. applyStarterTemplate asks
 * freeLanes which lanes it may reuse, gives each text the first lane with room and adds a lane
 * where there is none. The new clips and the longer track list then go to withNewClips together.
 * The seconds of a template count from the start of the video, not from where the clock stands.
 */
import type { EditorTrack, TextSpec } from '../../../../common/editor'
import type { TransitionKind } from '../../../../common/editor/animations'
import { withNewClips } from '../document/clipList'
import type { EditorDocument } from '../document/editorDocument'
import { makeOverlayClip } from '../document/overlays'
import { laneHasOverlap, nextTrack } from '../document/tracks'
import { LOW_TEXT_Y, type PlacedText, textSpec } from './texts'

interface TemplateText extends PlacedText {
  /** The seconds between which it is seen. */
  from: number
  /**
   * Must be greater than `from`, since the clip lasts for the difference.
   */
  to: number
  enter: TransitionKind
  leave: TransitionKind
}

interface StarterTemplate {
  accent: string
  texts: TemplateText[]
}

/**
 * Spread into textSpec after the content, so its order has to match the parameters there.
 */
type Look = [size: number, weight: TextSpec['fontWeight'], own?: Partial<TextSpec>]

const text = (
  content: string,
  look: Look,
  offsetY: number,
  [from, to]: [number, number],
  [enter, leave]: [TransitionKind, TransitionKind],
): TemplateText => ({ text: textSpec(content, ...look), offsetY, from, to, enter, leave })

const [YELLOW, RED, PURPLE, BLUE] = ['#ffe14d', '#ff5470', '#a78bfa', '#22d3ee']

/** What is said in kinds of videos that are often made. */
export const STARTER_TEMPLATES = {
  review: {
    accent: YELLOW,
    texts: [
      text('TÊN SẢN PHẨM', [96, 900], -680, [0, 4], ['pop', 'fade']),
      text('Điểm nổi bật', [80, 900, { color: YELLOW }], 0, [1, 5], ['slideUp', 'fade']),
      text('Nhận xét thật của mình', [56, 700], LOW_TEXT_Y, [4, 8], ['fade', 'fade']),
    ],
  },
  sale: {
    accent: RED,
    texts: [
      text('SALE 50%', [140, 900, { color: RED }], -200, [0, 5], ['punch', 'fade']),
      text('Chỉ hôm nay!', [72, 900], 200, [0.5, 5], ['slideUp', 'fade']),
      text(
        'Nhấn giỏ hàng ngay',
        [56, 700, { background: '#000000' }],
        LOW_TEXT_Y,
        [3, 7],
        ['slideUp', 'slideDown'],
      ),
    ],
  },
  storytime: {
    accent: PURPLE,
    texts: [
      text('Chuyện là...', [108, 900], -400, [0, 3], ['fade', 'fade']),
      text('Nghe mình kể nè', [60, 700], LOW_TEXT_Y, [0, 4], ['slideUp', 'fade']),
    ],
  },
  tutorial: {
    accent: BLUE,
    texts: [
      text('BƯỚC 1', [72, 900, { color: BLUE }], -700, [0, 4], ['pop', 'fade']),
      text('Làm thế nào để…', [84, 900], -520, [0, 4], ['fade', 'fade']),
      text('Lưu lại để làm theo', [56, 700], LOW_TEXT_Y, [4, 8], ['slideUp', 'fade']),
    ],
  },
} satisfies Record<string, StarterTemplate>

/**
 * Coming in and going out take 0.55 seconds together, which fits even the shortest text here, of 3
 * seconds.
 */
const ENTER_SEC = 0.3
const LEAVE_SEC = 0.25

/** The first texts of each template have come in by then. */
export const FIRST_SEEN_SEC = ENTER_SEC

/** Lanes above all clips. The lowest lane is not among them: the user's films go there. */
function freeLanes({ tracks, clips }: EditorDocument): EditorTrack[] {
  const lanes = tracks.filter(({ kind }) => kind === 'visual')
  // A locked or hidden lane counts as taken even when it is empty, as a text put there couldn't be
  // edited or seen as usual.
  const isFree = ({ id, locked, hidden }: EditorTrack) =>
    !locked && !hidden && !clips.some(({ trackId }) => trackId === id)
  // Finds where the run of free lanes at the start of the list ends: at the first lane in use, or
  // at the last lane in any case. With free, free, used, free, lowest it is 2, so the first two
  // are returned and the free one further down is not. Without visual lanes it is -1, which
  // Math.max turns into an empty result.
  const taken = lanes.findIndex((lane) => lane === lanes.at(-1) || !isFree(lane))
  return lanes.slice(0, Math.max(0, taken))
}

/** Lays the texts of a template over all that is there, on as few new lanes as they need. */
export function applyStarterTemplate(
  document: EditorDocument,
  { texts }: StarterTemplate,
): EditorDocument {
  const lanes = freeLanes(document) // such as those of a template that the user has removed
  // New lanes go right after the last free one and so before the lanes in use. Without free lanes
  // nothing matches, and -1 + 1 puts them at the start of the list.
  const place = document.tracks.findIndex(({ id }) => id === lanes.at(-1)?.id) + 1
  const added: EditorTrack[] = []
  let clips: EditorDocument['clips'] = []
  // Goes from the last text to the first, so the last one gets the first lane. In 'review' the
  // text of 4 to 8 seconds opens a lane, that of 1 to 5 overlaps it and opens another, and that of
  // 0 to 4 fits into the first again.
  for (const { text, offsetY, from, to, enter, leave } of texts.toReversed()) {
    const span = { startSec: from, durationSec: to - from }
    // Comparing with the new clips is enough, as the lanes offered here hold no clips of the
    // document.
    let lane = [...lanes, ...added].find(({ id }) => !laneHasOverlap(clips, id, span))
    if (!lane) {
      // Sees the lanes added so far as well, so that the next one is counted on from them.
      lane = nextTrack([...added, ...document.tracks], 'visual')
      added.push(lane)
    }
    const animations = {
      transition: { kind: enter, durationSec: ENTER_SEC },
      exit: { kind: leave, durationSec: LEAVE_SEC },
    }
    const clip = makeOverlayClip({ ...span, trackId: lane.id, text, ...animations }, offsetY)
    // Put in front, which undoes the reversed order: the clips end up in the order of the
    // template.
    clips = [clip, ...clips]
  }
  const tracks = document.tracks.toSpliced(place, 0, ...added)
  return withNewClips({ ...document, tracks }, clips)
}
