import { ArrowDown, ArrowUp, ImagePlus, Square, Trash2, Type } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { type FreeformLayer, MOST_LAYERS } from '../../../../common/titles/freeformConfig'
import { describeError, logError } from '../../../client/logging'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import type { TimelineZoom } from '../../../timeline/timelineZoom'
import { ZoomControls } from '../../../timeline/ZoomControls'
import { createBoxLayer, createImageLayer, createTextLayer } from '../design/newLayers'
import { importImageFile, pickImageFile } from '../panels/importImage'

interface LayerToolbarProps {
  layers: FreeformLayer[]
  selected: string[]
  zoom: TimelineZoom
  onPick(ids: string[]): void
  onChange(layers: FreeformLayer[]): void
}

/** In pixels. */
const LARGEST_IMAGE = 1600

/** Adds layers to the title; moves the selected one before or behind others, and takes it away. */
export function LayerToolbar({ layers, selected, zoom, onPick, onChange }: LayerToolbarProps) {
  const { t } = useTranslation()
  const isFull = layers.length >= MOST_LAYERS
  const index = layers.findIndex(({ id }) => id === selected.at(-1))
  const layer = layers[index]

  function add(added: FreeformLayer) {
    onChange([...layers, added])
    onPick([added.id])
  }
  async function addImage() {
    const path = await pickImageFile()
    if (path === null) return
    try {
      add(createImageLayer(await importImageFile(path, LARGEST_IMAGE)))
    } catch (error) {
      logError(`[titles] an image can't be read: ${describeError(error)}`)
      toast.error(t('autoThumbnail.freeform.imageError'))
    }
  }
  function moveTo(place: number) {
    if (layer) onChange(layers.toSpliced(index, 1).toSpliced(place, 0, layer))
  }

  return (
    <div className="flex flex-wrap items-center gap-2">
      <Button variant="outline" size="sm" disabled={isFull} onClick={() => add(createTextLayer())}>
        <Type />
        {t('autoThumbnail.freeform.addText')}
      </Button>
      <Button variant="outline" size="sm" disabled={isFull} onClick={addImage}>
        <ImagePlus />
        {t('autoThumbnail.freeform.addImage')}
      </Button>
      <Button variant="outline" size="sm" disabled={isFull} onClick={() => add(createBoxLayer())}>
        <Square />
        {t('autoThumbnail.freeform.addBox')}
      </Button>
      <div className="ms-auto flex items-center">
        {layer && (
          <>
            <IconAction
              label={t('autoThumbnail.freeform.moveUp')}
              disabled={index === layers.length - 1}
              onClick={() => moveTo(index + 1)}
            >
              <ArrowUp />
            </IconAction>
            <IconAction
              label={t('autoThumbnail.freeform.moveDown')}
              disabled={index === 0}
              onClick={() => moveTo(index - 1)}
            >
              <ArrowDown />
            </IconAction>
            <IconAction
              label={t('autoThumbnail.freeform.removeLayer')}
              onClick={() => onChange(layers.filter((one) => one !== layer))}
            >
              <Trash2 />
            </IconAction>
          </>
        )}
        <ZoomControls zoom={zoom} />
      </div>
    </div>
  )
}
