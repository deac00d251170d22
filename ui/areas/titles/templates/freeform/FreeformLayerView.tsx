import type { CSSProperties, ReactNode } from 'react'
import { DESIGN_CANVAS } from '../../../../../common/editor'
import {
  type FreeformConfig,
  type FreeformLayer,
  textOfLayer,
} from '../../../../../common/titles/freeformConfig'
import { withWholeLetters } from '../../../../timeline/text/videoFont'
import type { FreeformFrame } from '../../design/layerMotion'
import { GivenImage } from '../overlayTemplate'
import { textLinesOf } from './textLines'

interface LayerViewProps {
  layer: FreeformLayer
  config: FreeformConfig
  /** The size of the frame in pixels. */
  width: number
  height: number
  /** Where the layer is on its way in or out; without it, the layer is in its place. */
  frame?: FreeformFrame
  /** What lies over the layer and turns with it, such as the handles that change it. */
  children?: ReactNode
}

/**
 * A layer in its place in the frame. It is laid out in the size of the design and then scaled, for in
 * another size the browser would now and then break a line elsewhere.
 */
export function FreeformLayerView(props: LayerViewProps) {
  const { layer, config, width, height, frame, children } = props
  const { kind, opacity } = layer
  const { dx = 0, dy = 0, scale = 1, reveal = 1 } = frame ?? {}
  return (
    <div
      style={{
        position: 'absolute',
        left: layer.x * width,
        top: layer.y * height,
        width: layer.width * DESIGN_CANVAS.width,
        height: kind === 'box' || layer.around ? layer.height * DESIGN_CANVAS.height : undefined,
        transform: [
          'translate(-50%, -50%)',
          `translate(${dx * width}px, ${dy * height}px)`,
          `rotate(${layer.rotation}deg)`,
          `scale(${(scale * width) / DESIGN_CANVAS.width})`,
        ].join(' '),
        visibility: frame?.visible === false ? 'hidden' : undefined,
      }}
    >
      <div
        style={{
          height: '100%',
          opacity: opacity * (frame?.opacity ?? 1),
          clipPath: reveal < 1 ? revealed(reveal) : undefined,
        }}
      >
        {kind === 'box' && <BoxLayerContent layer={layer} />}
        {kind === 'image' &&
          (layer.around ? <PaperContent layer={layer} /> : <ImageLayerContent layer={layer} />)}
        {kind === 'text' && <TextLayerContent layer={layer} text={textOfLayer(config, layer)} />}
      </div>
      {children}
    </div>
  )
}

/** Cuts at the right only: shadows and outlines reach beyond the layer. */
const revealed = (share: number) => {
  const beyond = `${-DESIGN_CANVAS.height}px`
  return `inset(${beyond} ${(1 - share) * 100}% ${beyond} ${beyond})`
}

interface ContentProps {
  layer: FreeformLayer
}

const shadowOf = ({ shadow }: FreeformLayer) => (shadow ? '0 6px 24px rgb(0 0 0 / 35%)' : undefined)

const BoxLayerContent = ({ layer }: ContentProps) => (
  <div
    style={{
      height: '100%',
      background: boxFillOf(layer),
      borderRadius: layer.radius,
      boxShadow: shadowOf(layer),
    }}
  />
)

function boxFillOf({ background, fill2, fadeTop }: FreeformLayer) {
  if (fill2 === '') return background
  const stops = fadeTop ? `transparent, ${background} 20%, ${fill2} 80%` : `${background}, ${fill2}`
  return `linear-gradient(${stops})`
}

function ImageLayerContent({ layer }: ContentProps) {
  const { cropTop, cropRight, cropBottom, cropLeft, round, radius } = layer
  const shadow = shadowOf(layer)
  const insets = [cropTop, cropRight, cropBottom, cropLeft].map((cut) => `${cut * 100}%`)
  const outline: CSSProperties = round
    ? { aspectRatio: 1, objectFit: 'cover', borderRadius: '50%' }
    : { borderRadius: radius }
  return (
    <GivenImage
      src={layer.image}
      style={{
        ...outline,
        objectViewBox: `inset(${insets.join(' ')})`,
        // The shadow of what is seen, which need not be a rectangle.
        filter: shadow && `drop-shadow(${shadow})`,
      }}
    />
  )
}

/** In pixels of the picture, and of the design. */
const PAPER_EDGE = 40

/** A picture that is as large as the texts on it keeps its edges as they are. */
const PaperContent = ({ layer }: ContentProps) => (
  <div
    style={{
      height: '100%',
      borderImage: `url(${JSON.stringify(layer.image)}) ${PAPER_EDGE} fill / ${PAPER_EDGE}px`,
    }}
  />
)

const TextLayerContent = ({ layer, text }: ContentProps & { text: string }) => (
  <div style={{ display: 'flex', justifyContent: layer.align }}>
    <div
      style={{
        ...textLinesOf(layer, text),
        maxWidth: '100%',
        color: layer.color,
        // Half of the outline lies on the letters; they are painted over it.
        WebkitTextStroke: `${layer.strokeWidth}px ${layer.strokeColor}`,
        paintOrder: 'stroke fill',
        background: layer.background,
        borderRadius: layer.radius || 0.2 * layer.fontSize,
        boxShadow: layer.background ? shadowOf(layer) : undefined,
      }}
    >
      {withWholeLetters(text)}
    </div>
  </div>
)
