import type { ComponentType, CSSProperties, ReactNode } from 'react'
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
