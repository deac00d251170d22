/*
 * Makes the layers that a user can add: `createTextLayer` passes a few chosen fields through
 * `mergeFreeformLayer`, and the image and box are copies of such a text layer with another kind,
 * an empty text and their own looks.
 */
import { type FreeformLayer, mergeFreeformLayer } from '../../../../common/titles/freeformConfig'

const newId = () => crypto.randomUUID().slice(0, 8)

export const createTextLayer = (id = newId()): FreeformLayer =>
  mergeFreeformLayer(
    {
      id,
      text: 'Tiêu đề của bạn',
      stands: 'free',
      strokeWidth: 6,
      effectIn: 'pop',
      effectOut: 'fade',
    },
    0,
  )

export const createImageLayer = (image: string, id?: string): FreeformLayer => ({
  ...createTextLayer(id),
  kind: 'image',
  image,
  text: '',
  y: 0.3,
  width: 0.5,
  effectIn: 'zoom',
})

export const createBoxLayer = (id?: string): FreeformLayer => ({
  ...createTextLayer(id),
  kind: 'box',
  background: '#0f172a',
  radius: 24,
  text: '',
  y: 0.5,
  width: 0.8,
  effectIn: 'fade',
})
