import type { TextSpec } from '../../../../common/editor'
import { DEFAULT_TEXT_SPEC } from '../document/overlays'

export const textSpec = (
  content: string,
  fontSize: number,
  fontWeight: TextSpec['fontWeight'],
  own?: Partial<TextSpec>,
): TextSpec => ({ ...DEFAULT_TEXT_SPEC, content, fontSize, fontWeight, ...own })

/** A text, and how far below the middle it stands. */
export interface PlacedText {
  text: TextSpec
  offsetY: number
}

/** Where subtitles and the like stand: two lines of them end above what apps write over the video. */
export const LOW_TEXT_Y = 500

/** By the names that they have in the texts. */
export const TEXT_PRESETS = {
  presetTitle: { text: textSpec('Tiêu đề', 108, 900), offsetY: -640 },
  presetCaption: { text: textSpec('Phụ đề', 64, 700), offsetY: LOW_TEXT_Y },
  presetHighlight: { text: textSpec('Nhấn mạnh', 88, 900, { color: '#ffe14d' }), offsetY: 0 },
  presetLowerThird: {
    text: textSpec('Ghi chú', 56, 700, { align: 'left', background: '#000000', stroke: null }),
    offsetY: 300,
  },
} satisfies Record<string, PlacedText>

export const EMOJI_PRESETS = [
  ...['😍', '🔥', '😱', '👍', '❤️', '😂', '✨', '💯', '🎉', '👀', '🥰', '😭'],
  ...['🙌', '💖', '⭐', '✅', '❌', '💥', '🤩', '👏', '🛒', '💰', '📌', '⬇️'],
]

/** An emoji is a text like any other. */
export const emojiText = (emoji: string): TextSpec => textSpec(emoji, 200, 500, { stroke: null })
