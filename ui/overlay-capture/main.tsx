import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { FREEFORM_FONT_WEIGHTS } from '../../common/titles/freeformConfig'
import { getTemplate } from '../areas/titles/templates/templates'
import { watchConfig } from './watchConfig'

/**
 * Draws one part of a title for the host, which opens this page where nobody sees it, says what to
 * draw, and takes a picture once the page is ready.
 */

declare global {
  interface Window {
    __OVERLAY_CFG__?: string
    __OVERLAY_READY__?: boolean
  }
}

const STATES = /^(A|B|band|boxFull|slogan|gradient|intro|newsbar|comment|custom|layer-\d+)$/

const query = new URLSearchParams(location.search)
const given = query.get('state') ?? ''
const state = STATES.test(given) ? given : 'A'
const width = Number.parseInt(query.get('w') ?? '1080', 10)
const height = Number.parseInt(query.get('h') ?? '1920', 10)
const { Art, mergeConfig } = getTemplate(query.get('template'))
const ground = document.getElementById('root') as HTMLElement
const root = createRoot(ground)

watchConfig(async (text) => {
  window.__OVERLAY_READY__ = false
  const config = mergeConfig(decodeConfig(text))
  // With a new key nothing is left of the drawing before.
  flushSync(() =>
    root.render(<Art key={text} state={state} config={config} width={width} height={height} />),
  )
  await Promise.allSettled([
    ...[...document.images].map((image) => image.decode()),
    // Each language has files of its own in a font, and only those for this text are needed.
    ...FREEFORM_FONT_WEIGHTS.map((weight) =>
      document.fonts.load(`${weight} 32px "Be Vietnam Pro"`, ground.textContent),
    ),
  ])
  await document.fonts.ready
  await nextFrame()
  await nextFrame()
  window.__OVERLAY_READY__ = true
})

/** Reads base64 of JSON. What can't be read leaves the template its defaults. */
function decodeConfig(text: string) {
  try {
    const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
    return parseJsonOrNull(new TextDecoder().decode(bytes))
  } catch {
    return null
  }
}

function nextFrame() {
  return new Promise(requestAnimationFrame)
}
