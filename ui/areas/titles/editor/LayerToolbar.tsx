import { ArrowDown, ArrowUp, ImagePlus, Square, Trash2, Type } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { type FreeformLayer, MOST_LAYERS } from '../../../../common/titles/freeformConfig'
import { describeError, logError } from '../../../client/logging'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { addLayer, createBoxLayer, createImageLayer, createTextLayer } from '../design/newLayers'
import { importImageFile, pickImageFile } from '../panels/importImage'
import { useTitleDesign } from './useTitleDesign'

interface LayerToolbarProps {
  selected: string[]
  onPick(ids: string[]): void
}

/** In pixels. */
const LARGEST_IMAGE = 1600

/** Adds layers; moves the selected one before or behind others, and takes it away. */
export function LayerToolbar({ selected, onPick }: LayerToolbarProps) {
  const { t } = useTranslation()
  const { design, change } = useTitleDesign()
  const { layers } = design
  const isFull = layers.length >= MOST_LAYERS
  const index = layers.findIndex(({ id }) => id === selected.at(-1))
  const layer = layers[index]

  function add(added: FreeformLayer) {
    change((present) => ({ layers: addLayer(present.layers, added).slice(0, MOST_LAYERS) }))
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
    if (layer) change(() => ({ layers: layers.toSpliced(index, 1).toSpliced(place, 0, layer) }))
  }
  const addButton = { variant: 'outline', size: 'sm', disabled: isFull } as const

  return (
    <>
      <Button {...addButton} onClick={() => add(createTextLayer())}>
        <Type />
        {t('autoThumbnail.freeform.addText')}
      </Button>
      <Button {...addButton} onClick={addImage}>
        <ImagePlus />
        {t('autoThumbnail.freeform.addImage')}
      </Button>
      <Button {...addButton} onClick={() => add(createBoxLayer())}>
        <Square />
        {t('autoThumbnail.freeform.addBox')}
      </Button>
      {layer && (
        <div className="flex border-s ps-2">
          <IconAction
            label={t('autoThumbnail.freeform.moveUp')}
            size="icon-sm"
            disabled={index === layers.length - 1}
            onClick={() => moveTo(index + 1)}
          >
            <ArrowUp />
          </IconAction>
          <IconAction
            label={t('autoThumbnail.freeform.moveDown')}
            size="icon-sm"
            disabled={index === 0}
            onClick={() => moveTo(index - 1)}
          >
            <ArrowDown />
          </IconAction>
          <IconAction
            label={t('autoThumbnail.freeform.removeLayer')}
            size="icon-sm"
            onClick={() => change(() => ({ layers: layers.filter((one) => one !== layer) }))}
          >
            <Trash2 />
          </IconAction>
        </div>
      )}
    </>
  )
}
