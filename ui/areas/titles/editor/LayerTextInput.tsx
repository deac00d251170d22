import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import { textLinesOf } from '../templates/freeform/FreeformLayerView'

interface LayerTextInputProps {
  layer: FreeformLayer
  label: string
  text: string
  onChange(text: string): void
  onEnd(): void
}

/**
 * Lets the user write on the video itself. It lies over the layer, whose drawing shows the letters;
 * of its own, only the caret and the selection are seen.
 */
export const LayerTextInput = ({ layer, label, text, onChange, onEnd }: LayerTextInputProps) => (
  <textarea
    // biome-ignore lint/a11y/noAutofocus: the user has just pressed the text
    autoFocus
    aria-label={label}
    spellCheck={false}
    className="pointer-events-auto absolute inset-x-0 top-0 resize-none overflow-hidden bg-transparent text-transparent outline-none selection:bg-sky-500/50"
    style={{
      ...textLinesOf(layer, text || layer.text),
      height: 'calc(100% + 1lh)', // a line break at the end has no line in the drawing yet
      caretColor: layer.color,
    }}
    value={text}
    onFocus={({ currentTarget }) => currentTarget.setSelectionRange(text.length, text.length)}
    onChange={({ currentTarget }) => onChange(currentTarget.value)}
    onBlur={onEnd}
    onKeyDown={(event) => {
      if (event.key !== 'Escape') return
      event.preventDefault() // else it would close the editor as well
      onEnd()
    }}
  />
)
