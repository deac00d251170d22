import {
  type FreeformConfig,
  isLayerDrawable,
  layerTiming,
  mergeFreeformConfig,
  textOfLayer,
} from '../../../common/titles/freeformConfig'
import { rounded } from '../../lib/media/filters'
import { canvasOf, changesOf, moveLayer, type ShownLayer } from './moveLayer'
import { type Drawing, framesFor, type TemplateEffect } from './templateEffect'

/** Too short for any frame; the effects would divide by it. */
const SHORTEST_SEC = 0.01

/** Layers that are placed freely, each with its own time, and its own way to come and go. */
export const freeformEffect: TemplateEffect = {
  resolveLayers(given) {
    const config = mergeFreeformConfig(given)
    return shownLayers(config).map((layer) => drawingOf(config, layer))
  },
  buildFilter(video, given, areaOf) {
    const layers = shownLayers(mergeFreeformConfig(given))
    if (layers.length === 0) return '[bg]null[v]'
    const canvas = canvasOf(layers, areaOf, video)
    const chains = layers.flatMap((layer, index) => {
      const input = index + 1
      const { picture, x, y } = moveLayer(layer, input, areaOf(input), video)
      // Else it waits below the frame. With `enable`, it would also show while FFmpeg reads ahead.
      const isShown = `between(t+0.001,${rounded(layer.from)},${rounded(layer.to)})`
      const place = `x='${x}-${canvas.x}':y='if(${isShown},${y}-${canvas.y},H)'`
      return [
        `${picture}[layer${input}]`,
        `[title${index}][layer${input}]overlay=format=yuv444:${place}[title${input}]`,
      ]
    })
    // FFmpeg copies the whole frame for each picture that is laid over it. So the layers become one
    // picture first, and that only when one of them changes.
    const clear = `color=black@0:s=${canvas.width}x${canvas.height},format=yuva444p,trim=end_frame=1`
    return [
      `${clear},${framesFor(layers.flatMap(changesOf), video.fps)}[title0]`,
      ...chains,
      `[title${layers.length}]format=yuva420p[title]`,
      `[bg][title]overlay=${canvas.x}:${canvas.y}:eof_action=pass[v]`,
    ].join(';')
  },
}

/** The layers that show something, for some time. */
const shownLayers = (config: FreeformConfig): ShownLayer[] =>
  config.layers
    .map((layer) => ({ ...layer, ...layerTiming(config, layer) }))
    .filter((layer) => isLayerDrawable(config, layer) && layer.to - layer.from >= SHORTEST_SEC)

/** Nothing of this changes the look of a layer. */
const UNSEEN = {
  id: '',
  role: 'title',
  name: '',
  goesWith: [],
  makesRoomFor: '',
  start: 0,
  duration: 5,
  effectIn: 'none',
  effectOut: 'none',
}

/** A layer is drawn as if it were the only one, so that its picture serves all videos that share it. */
const drawingOf = (config: FreeformConfig, { from, to, ...layer }: ShownLayer): Drawing => ({
  state: 'layer-0',
  config: { layers: [{ ...layer, ...UNSEEN, text: textOfLayer(config, layer) }] },
})
