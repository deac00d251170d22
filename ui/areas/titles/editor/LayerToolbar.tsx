/*
 * Adds text, image and box layers to the design, and moves or deletes those that are selected. New
 * layers go through `add`, which changes the design and then selects the new layer through
 * `onPick`. The selection belongs to the parent and comes back as ids, from which the layers are
 * looked up at each render. Moving is offered for a single layer, deleting for several at once.
 */
import { ArrowDown, ArrowUp, ImagePlus, Square, Type } from 'lucide-react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { type FreeformLayer, MOST_LAYERS } from '../../../../common/titles/freeformConfig'
import { describeError, logError } from '../../../client/logging'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { baseName } from '../../../kit/format'
import { addLayer } from '../design/addLayer'
import { createBoxLayer, createImageLayer, createTextLayer } from '../design/newLayers'
import { layerTextId } from '../panels/FreeformTextsPanel'
import { importImageFile, pickImageFile } from '../panels/importImage'
import { DeleteButton } from './DeleteButton'
import { useTitleDesign } from './useTitleDesign'

interface LayerToolbarProps {
  /** What the video says. */
  texts: string
  /**
   * Ids of layers; those that the design doesn't have are ignored.
   */
  selected: string[]
  /** Whether the usual keys delete the selected layers too. */
  hasKeys?: boolean
  onPick(ids: string[]): void
}

/** In pixels. */
const LARGEST_IMAGE = 1600

/** Adds layers, and takes the selected ones away. */
export function LayerToolbar({ texts, selected, hasKeys, onPick }: LayerToolbarProps) {
  const { t } = useTranslation()
  const { design, change } = useTitleDesign()
  const { layers } = design
  // Turns off the three buttons that add layers, and shows the note on the limit.
  const isFull = layers.length >= MOST_LAYERS
  const chosen = layers.filter(({ id }) => selected.includes(id))

  // Builds on the design that the callback is given, not on the one of this render: an image is
  // added only after its file has been picked and read, and the layers may have changed since.
  function add(added: FreeformLayer) {
    change((present) => ({ layers: addLayer({ ...present, texts }, added) }))
    onPick([added.id])
  }
  /** What the user types next is this text. */
  function addText() {
    const text = createTextLayer()
    // The field of the new text is looked up in the page right after this, so React has to render
    // it at once. With the usual delayed update there would be nothing to focus yet.
    flushSync(() => add(text))
    document.getElementById(layerTextId(text.id))?.focus()
  }
  async function addImage() {
    const path = await pickImageFile()
    // Nothing was picked, so the design and the selection stay as they are.
    if (path === null) return
    try {
      const image = await importImageFile(path, LARGEST_IMAGE)
      // The file's name becomes that of the layer, as an image has no text from which
      // `useLayerLabel` could take one.
      add({ ...createImageLayer(image), name: baseName(path) })
    } catch (error) {
      logError(`[titles] an image can't be read: ${describeError(error)}`)
      toast.error(t('autoThumbnail.freeform.imageError'))
    }
  }
  const addButton = { variant: 'outline', size: 'sm', disabled: isFull } as const

  return (
    <>
      <Button {...addButton} onClick={addText}>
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
      {chosen.length > 0 && (
        <div className="flex border-s ps-2">
          {chosen.length === 1 && <OrderButtons layer={chosen[0] as FreeformLayer} />}
          <DeleteButton
            label={t('autoThumbnail.freeform.removeLayer')}
            hasKeys={hasKeys}
            onDelete={() => {
              // `chosen` holds the very objects of `layers`, so comparing them by identity is
              // enough.
              change(() => ({ layers: layers.filter((one) => !chosen.includes(one)) }))
              onPick([]) // else the next press would take the first text
            }}
          />
        </div>
      )}
      {isFull && (
        <p className="text-muted-foreground text-xs">
          {t('titleEditor.mostLayers', { count: MOST_LAYERS })}
        </p>
      )}
    </>
  )
}

/** Move a layer before or behind another one. */
function OrderButtons({ layer }: { layer: FreeformLayer }) {
  const { t } = useTranslation()
  const { design, change } = useTitleDesign()
  const { layers } = design
  // Found by identity, so the layer must come from the present design and not be a copy.
  const index = layers.indexOf(layer)
  // The place counts in the list without the layer. To move b up in [a, b, c], it is taken out,
  // which leaves [a, c], and put in at 2, which gives [a, c, b]. The buttons are disabled at the
  // ends, so the place stays within the list.
  const moveTo = (place: number) =>
    change(() => ({ layers: layers.toSpliced(index, 1).toSpliced(place, 0, layer) }))
  return (
    <>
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
    </>
  )
}
