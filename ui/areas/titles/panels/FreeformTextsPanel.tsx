/*
 * Lists the text layers of a freeform design and gives each a textarea with its name as label.
 * What is shown comes from the config through editedTextOf, and the layer's own text is the source
 * of the placeholder. Focus and typing are reported with the layer's id, and the parent is left to
 * store the text and pass a new config.
 */
import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import { editedTextOf, textLayers } from '../design/layerTexts'
import { useLayerName } from '../design/useLayerName'
import { useSampleText } from '../design/useSampleText'

/** Of the field in which a layer is written. */
export const layerTextId = (layerId: string) => `title-text-${layerId}`

interface FreeformTextsPanelProps {
  /** With what the video says. */
  config: FreeformConfig
  /** The first text is to be written at once. */
  isWriting: boolean
  onFocus(id: string): void
  onChange(id: string, text: string): void
}

/** What one video says: a field for each text of the design, in which the sample stands until then. */
export function FreeformTextsPanel({ config, isWriting, ...events }: FreeformTextsPanelProps) {
  const { t } = useTranslation()
  const layerName = useLayerName()
  const sampleText = useSampleText()
  const layers = textLayers(config)
  const fields = useRef<HTMLDivElement>(null)
  // Focuses the first textarea in the grid and puts the caret behind its text. The -1 is read as
  // an unsigned number, thus a huge one, and the browser cuts it to the length of the text. With
  // no text layers the ref is still null and nothing is focused.
  const begin = useEffectEvent(() => {
    const first = isWriting && fields.current?.querySelector('textarea')
    if (!first) return
    first.focus()
    first.setSelectionRange(-1, -1)
  })
  // On mount only, so that typing, which renders the panel again, doesn't move the caret.
  useEffect(() => begin(), [])
  if (layers.length === 0) {
    return (
      <p className="text-muted-foreground text-sm">{t('autoThumbnail.freeform.noTextLayers')}</p>
    )
  }
  // A layer whose name is blank is called by its number among the text layers, counted from 1 and
  // not among all layers.
  return (
    <div ref={fields} className="grid auto-cols-fr grid-cols-2 gap-x-4 gap-y-2">
      {layers.map((layer, index) => (
        <div key={layer.id} className="grid content-start gap-1">
          <Label htmlFor={layerTextId(layer.id)}>
            {layerName(layer).trim() ||
              t('autoThumbnail.freeform.textOfLayer', { index: index + 1 })}
          </Label>
          <Textarea
            id={layerTextId(layer.id)}
            rows={1}
            placeholder={sampleText(layer.text).replaceAll('\n', ' ')}
            value={editedTextOf(config, layer)}
            onFocus={() => events.onFocus(layer.id)}
            onChange={({ currentTarget }) => events.onChange(layer.id, currentTarget.value)}
          />
        </div>
      ))}
    </div>
  )
}
