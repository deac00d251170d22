import { DESIGN_CANVAS } from '../../../../common/editor'
import type { FreeformConfig, FreeformLayer } from '../../../../common/titles/freeformConfig'
import { loadTextFont } from '../../../timeline/text/textPictures'
import { TEXT_FONT_STACK, withWholeLetters } from '../../../timeline/text/videoFont'
import { textLinesOf } from '../templates/freeform/textLines'

interface TextSize {
  /** Of the longest line, with what lies around it. */
  width: number
  height: number
  /** No word is too long for the layer. */
  isWhole: boolean
}

/** Of the latest texts, until more letters are loaded. */
const known = new Map<string, TextSize>()
const MOST_KNOWN = 1000

let ruler: HTMLElement | undefined

/** How large a text is in pixels of the design, as the browser lays it out in its layer. */
export function measureText(layer: FreeformLayer): TextSize {
  const lines = textLinesOf(layer, layer.text)
  const look = { ...lines, overflowWrap: 'normal', width: `${layer.width * DESIGN_CANVAS.width}px` }
  const key = JSON.stringify([layer.text, look])
  const size = known.get(key) ?? layOut(layer.text, look)
  if (known.size >= MOST_KNOWN) known.clear()
  known.set(key, size)
  return size
}

/** Before that, the browser measures texts with the letters of another font. */
export async function loadLettersOf({ layers }: FreeformConfig): Promise<void> {
  const texts = layers.filter(({ kind }) => kind === 'text')
  await Promise.all(
    texts.map(({ text, ...look }) =>
      loadTextFont({ ...look, content: text, fontFamily: TEXT_FONT_STACK }),
    ),
  )
  known.clear()
}

function layOut(text: string, look: object): TextSize {
  if (!ruler) {
    ruler = document.body.appendChild(document.createElement('div'))
    ruler.ariaHidden = 'true'
    document.fonts.addEventListener('loadingdone', () => known.clear())
  }
  Object.assign(ruler.style, {
    position: 'fixed',
    top: 0,
    left: 0,
    visibility: 'hidden',
    boxSizing: 'border-box',
    fontFamily: TEXT_FONT_STACK,
    ...look,
  })
  ruler.textContent = withWholeLetters(text)
  const letters = document.createRange()
  letters.selectNodeContents(ruler)
  return {
    width: letters.getBoundingClientRect().width + 2 * Number.parseFloat(ruler.style.paddingLeft),
    height: ruler.offsetHeight,
    isWhole: ruler.scrollWidth <= ruler.clientWidth,
  }
}
