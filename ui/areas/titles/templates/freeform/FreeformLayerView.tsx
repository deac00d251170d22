import type { CSSProperties } from 'react'
import {
  type FreeformConfig,
  type FreeformLayer,
  textOfLayer,
} from '../../../../../common/titles/freeformConfig'
import { GivenImage, withWholeLetters } from '../overlayTemplate'

interface LayerViewProps {
  layer: FreeformLayer
  config: FreeformConfig
  /** The size of the frame in pixels. */
  width: number
  height: number
}

/** The width of the frame that the look of a layer is given for. */
const DESIGN_WIDTH = 1080

/** A layer in its place in the frame. */
export function FreeformLayerView({ layer, config, width, height }: LayerViewProps) {
  const { kind, x, y, rotation, opacity } = layer
  const content = { layer, unit: width / DESIGN_WIDTH }
  return (
    <div
      style={{
        position: 'absolute',
        left: x * width,
        top: y * height,
        width: layer.width * width,
        height: kind === 'box' ? layer.height * height : undefined,
        transform: `translate(-50%, -50%) rotate(${rotation}deg)`,
        opacity,
      }}
    >
      {kind === 'box' && <BoxLayerContent {...content} />}
      {kind === 'image' && <ImageLayerContent {...content} />}
      {kind === 'text' && <TextLayerContent {...content} text={textOfLayer(config, layer)} />}
    </div>
  )
}

interface ContentProps {
  layer: FreeformLayer
  /** A pixel of the design in pixels of the frame. */
  unit: number
}

const shadowOf = ({ shadow }: FreeformLayer, unit: number) =>
  shadow ? `0 ${6 * unit}px ${24 * unit}px rgb(0 0 0 / 35%)` : undefined

const BoxLayerContent = ({ layer, unit }: ContentProps) => (
  <div
    style={{
      height: '100%',
      background: boxFillOf(layer),
      borderRadius: layer.radius * unit,
      boxShadow: shadowOf(layer, unit),
    }}
  />
)

function boxFillOf({ background, fill2, fadeTop }: FreeformLayer) {
  if (fill2 === '') return background
  const stops = fadeTop ? `transparent, ${background} 20%, ${fill2} 80%` : `${background}, ${fill2}`
  return `linear-gradient(${stops})`
}

function ImageLayerContent({ layer, unit }: ContentProps) {
  const { cropTop, cropRight, cropBottom, cropLeft, round, radius } = layer
  const shadow = shadowOf(layer, unit)
  const insets = [cropTop, cropRight, cropBottom, cropLeft].map((cut) => `${cut * 100}%`)
  const outline: CSSProperties = round
    ? { aspectRatio: 1, objectFit: 'cover', borderRadius: '50%' }
    : { borderRadius: radius * unit }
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

function TextLayerContent({ layer, unit, text }: ContentProps & { text: string }) {
  const fontSize = layer.fontSize * unit
  const pill: CSSProperties = layer.background
    ? {
        padding: `${0.18 * fontSize}px ${0.4 * fontSize}px`,
        background: layer.background,
        borderRadius: layer.radius * unit || 0.2 * fontSize,
        boxShadow: shadowOf(layer, unit),
      }
    : {}
  return (
    <div style={{ textAlign: layer.align }}>
      <div
        style={{
          display: 'inline-block',
          verticalAlign: 'top',
          maxWidth: '100%',
          color: layer.color,
          fontSize,
          fontWeight: layer.fontWeight,
          lineHeight: layer.lineHeight,
          letterSpacing: `${layer.letterSpacing}em`,
          whiteSpace: 'pre-wrap',
          overflowWrap: 'anywhere',
          // Half of the outline lies on the letters; they are painted over it.
          WebkitTextStroke: `${layer.strokeWidth * unit}px ${layer.strokeColor}`,
          paintOrder: 'stroke fill',
          ...pill,
        }}
      >
        {withWholeLetters(text)}
      </div>
    </div>
  )
}
