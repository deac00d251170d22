/*
 * Draws each title design in a real page and measures where its texts, its textless layers and two
 * timed clips end up. A design first gets the typed texts, then its letters are loaded, then it is
 * arranged and rendered; the clips are placed against that same arranged title. One React root
 * serves all designs in turn, so each has to be measured before the next is drawn.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { type FreeformConfig, layerTiming } from '../../common/titles/freeformConfig'
import { placeClip } from '../../ui/areas/titles/clips/placeClip'
import { type TextClip, textSpecOf } from '../../ui/areas/titles/clips/textClip'
import { DEFAULT_CAPTION_LOOK, DEFAULT_TEXT_LOOK } from '../../ui/areas/titles/clips/textLook'
import { arrangeTitle } from '../../ui/areas/titles/design/arrangeTitle'
import { carryTexts, withoutSamples } from '../../ui/areas/titles/design/layerTexts'
import { loadLettersOf } from '../../ui/areas/titles/design/measureText'
import { DEFAULT_FREEFORM_CONFIG, TITLE_PRESETS } from '../../ui/areas/titles/design/presets'
import { FreeformArt } from '../../ui/areas/titles/templates/freeform/FreeformArt'
import { measureTextSpec } from '../../ui/timeline/text/drawText'
import { loadTextFont } from '../../ui/timeline/text/textPictures'

const ground = document.body.appendChild(document.createElement('div'))
const root = createRoot(ground)

const DESIGNS: Record<string, FreeformConfig> = {
  own: DEFAULT_FREEFORM_CONFIG,
  ...Object.fromEntries(TITLE_PRESETS.map(({ id, config }) => [id, config])),
}

/** Where the parts of each design are drawn with these texts, and the texts in time beside them. */
export async function drawDesigns(typed: Record<string, string>, said: string) {
  const drawn = []
  for (const [name, design] of Object.entries(DESIGNS)) {
    const texts = carryTexts(JSON.stringify(typed), DEFAULT_FREEFORM_CONFIG, design)
    const written = withoutSamples({ ...design, texts })
    // Awaited before arranging and drawing, since text measured in a fallback font would have
    // other widths.
    await loadLettersOf(written)
    const title = arrangeTitle(written)
    // React may otherwise put off the drawing, and the next lines would measure the design before
    // this one.
    flushSync(() => root.render(<FreeformArt state="" config={title} width={1080} height={1920} />))
    // Layers with text are measured by their letters, the others by their whole box.
    const shown = [...(ground.firstElementChild?.children ?? [])].map((layer) => ({
      text: layer.textContent,
      area: layer.textContent ? lettersOf(layer) : layer.getBoundingClientRect(),
    }))
    const clips = [await clipOf('caption', said), await clipOf('text', said)]
    drawn.push({
      name,
      texts: shown.filter(({ text }) => text),
      papers: shown.flatMap(({ text, area }) => (text ? [] : area)),
      timed: clips.map((clip) => areaOfClip(clip, title, clips)),
      ends: title.layers.map((layer) => layerTiming(title, layer).to),
    })
  }
  // A `DOMRect` turns into plain numbers in JSON, so the answer can be handed out of the page.
  return JSON.parse(JSON.stringify(drawn))
}

function lettersOf(element: Element) {
  // A range encloses the text itself, while the element's own box may be wider than its letters.
  const letters = document.createRange()
  letters.selectNodeContents(element)
  return letters.getBoundingClientRect()
}

async function clipOf(lane: TextClip['lane'], text: string): Promise<TextClip> {
  const look = lane === 'caption' ? DEFAULT_CAPTION_LOOK : DEFAULT_TEXT_LOOK
  const clip = { id: lane, lane, text, startSec: 0, endSec: 2, look }
  // The font has to be there before `areaOfClip` measures this clip.
  await loadTextFont(textSpecOf(clip))
  return clip
}

function areaOfClip(clip: TextClip, title: FreeformConfig, clips: TextClip[]) {
  const placed = placeClip(clip, title, clips)
  const { x, y } = placed.look
  const { layout } = measureTextSpec(textSpecOf(placed)) ?? { layout: { width: 0, height: 0 } }
  // The look's place counts from the middle of the 1080 × 1920 picture, and a rectangle from its
  // corner. At x = 0, a text 200 wide begins at 540 - 100 = 440.
  return new DOMRect(
    540 + x - layout.width / 2,
    960 + y - layout.height / 2,
    layout.width,
    layout.height,
  )
}
