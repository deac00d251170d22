import { DESIGN_CANVAS } from '../../../../common/editor'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import { textLinesOf } from '../templates/freeform/textLines'

interface LayerTextInputProps {
  layer: FreeformLayer
  /** The width of the stage in pixels. */
  width: number
  label: string
  text: string
  onChange(text: string): void
  onEnd(): void
}

/** For a `ref`: once, when the field appears. */
const putCaretAtEnd = (field: HTMLTextAreaElement | null) => field?.setSelectionRange(-1, -1)

/**
 * Lets the user write on the video itself. It lies over the layer, whose drawing shows the letters; of
 * its own, only the caret and the selection are seen. These would be too thin in the size of the design.
 */
export function LayerTextInput(props: LayerTextInputProps) {
  const { layer, width, label, text, onChange, onEnd } = props
  const scale = width / DESIGN_CANVAS.width
  return (
    <textarea
      ref={putCaretAtEnd}
      // biome-ignore lint/a11y/noAutofocus: the user has just pressed the text
      autoFocus
      aria-label={label}
      spellCheck={false}
      className="pointer-events-auto absolute top-0 left-0 origin-top-left select-text resize-none forced-color-adjust-none overflow-hidden bg-transparent text-transparent outline-none selection:bg-sky-500/50"
      style={{
        ...textLinesOf({ ...layer, fontSize: layer.fontSize * scale }, text || layer.text),
        textRendering: 'geometricPrecision',
        transform: `scale(${1 / scale})`,
        width: `${scale * 100}%`,
        height: `calc(${scale * 100}% + 1lh)`, // a line break at the end has no line in the drawing yet
        caretColor: layer.color,
      }}
      value={text}
      onChange={({ currentTarget }) => onChange(currentTarget.value)}
      onBlur={onEnd}
      onPointerDown={(event) => event.stopPropagation()} // it places the caret
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return
        event.stopPropagation() // else it would close the editor as well
        onEnd()
      }}
    />
  )
}
