import {
  type ComponentType,
  type CSSProperties,
  type ReactNode,
  useLayoutEffect,
  useRef,
} from 'react'
import { TEXT_FONT_STACK } from '../../../timeline/text/videoFont'
import './overlay.css'

export interface OverlayTemplate<Config> {
  Art: ComponentType<TemplateArtProps<Config>>
  /** Completes and corrects settings of an older version, of another template, or of no kind at all. */
  mergeConfig: (value: unknown) => Config
}

export interface TemplateArtProps<Config> {
  /** Which part of the title to draw; each template knows its own. */
  state: string
  config: Config
  /** The size of the drawing in pixels; all lengths in it follow from this. */
  width: number
  height: number
  /** How much of the torn title's box is gone; none unless it says so. */
  boxWipeProgress?: number
}

/** What a template draws on. An empty one tells whoever takes a picture that there is nothing to draw. */
export const OverlayGround = (props: { width: number; height: number; children: ReactNode }) => (
  <div
    className="overlay"
    style={{ width: props.width, height: props.height, font: `16px ${TEXT_FONT_STACK}` }}
  >
    {props.children}
  </div>
)

/** An image of the user's. One that cannot be read leaves no trace; the browser would draw a frame. */
export const GivenImage = ({ src, style }: { src: string; style: CSSProperties }) => (
  <img
    key={src} // a new image must not stay hidden
    alt=""
    draggable={false}
    src={src}
    style={style}
    onError={({ currentTarget }) => {
      currentTarget.style.visibility = 'hidden'
    }}
  />
)

/** The parts that only the torn title has. */
const TORN_ONLY = ['boxFull', 'slogan']

/** For a title that is one picture: all of it stands for its first part. */
export const WholeTitle = (props: {
  state: string
  width: number
  height: number
  children: ReactNode
}) => <OverlayGround {...props}>{!TORN_ONLY.includes(props.state) && props.children}</OverlayGround>

/**
 * Vietnamese capitals need room for their marks between the lines. The margins take it back around
 * them, so that a single line is as high as `lineHeight` says.
 */
export const capitals = (lineHeight: number): CSSProperties => ({
  lineHeight: 1.3,
  marginBlock: `${(lineHeight - 1.3) / 2}em`,
  textTransform: 'uppercase',
  whiteSpace: 'pre-line',
  textWrap: 'pretty', // no word alone on the last line
  overflowWrap: 'anywhere',
})

/** For the texts in `ShrunkTexts`. */
export const shrinking = (fontSize: number) => `calc(${fontSize}px * var(--shrink, 1))`

const SMALLEST_SHRINK = 0.3

interface ShrunkTextsProps {
  /** What they have room for, in pixels. */
  height: number
  style: CSSProperties
  children: ReactNode
}

/** Makes long texts smaller until they fit. In the video, whatever juts out is cut off. */
export function ShrunkTexts({ height, style, children }: ShrunkTextsProps) {
  const texts = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const shrinkToFit = () => {
      const { current } = texts
      if (!current) return
      for (let shrink = 1; shrink > SMALLEST_SHRINK; shrink *= 0.97) {
        current.style.setProperty('--shrink', String(shrink))
        if (current.offsetHeight <= height) break
      }
    }
    shrinkToFit()
    document.fonts.addEventListener('loadingdone', shrinkToFit) // the title's own letters may be wider
    return () => document.fonts.removeEventListener('loadingdone', shrinkToFit)
  })
  return (
    <div ref={texts} style={style}>
      {children}
    </div>
  )
}
