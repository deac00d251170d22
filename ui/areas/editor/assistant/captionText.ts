import { type PlacedText, TEXT_PRESETS } from '../presets/texts'

/** A text where subtitles stand, and as they look. */
export function captionText(content: string): PlacedText {
  const { text, offsetY } = TEXT_PRESETS.presetCaption
  return { text: { ...text, content }, offsetY }
}
