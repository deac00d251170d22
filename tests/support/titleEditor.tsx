/*
 * Renders the layers of a title straight into the page's body, each in the state it has at the
 * given second, and returns once pictures and letters are ready to be seen.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { mergeFreeformConfig } from '../../common/titles/freeformConfig'
import { freeformFrameAt } from '../../ui/areas/titles/design/layerMotion'
import { FreeformLayerView } from '../../ui/areas/titles/templates/freeform/FreeformLayerView'
import { OverlayGround } from '../../ui/areas/titles/templates/overlayTemplate'

const root = createRoot(document.body)
const size = { width: 1080, height: 1920 }

/** Draws a title as its editor shows it at a second of the video. */
export async function showTitle(design: unknown, sec: number, background: string) {
  const config = mergeFreeformConfig(design)
  document.body.style.background = background
  // The images and the text have to be in the document before the waits below look for them.
  flushSync(() =>
    root.render(
      <OverlayGround key={sec} {...size}>
        {config.layers.map((layer) => (
          <FreeformLayerView
            key={layer.id}
            layer={layer}
            config={config}
            {...size}
            frame={freeformFrameAt(config, layer, sec)}
          />
        ))}
      </OverlayGround>,
    ),
  )
  await Promise.all([...document.images].map((image) => image.decode()))
  // The text is passed along because a font may come in several files, and only those with its
  // characters are loaded.
  await document.fonts.load('900 32px "Be Vietnam Pro"', document.body.textContent)
  await new Promise(requestAnimationFrame)
}
