import { type FreeformLayer, mergeFreeformLayer } from '../../../../common/titles/freeformConfig'

const newId = () => crypto.randomUUID().slice(0, 8)

/** How far apart new layers are, as a fraction of the frame. */
const DISTANCE = 0.08

/** Adds a layer where no other one has its middle, for else it would hide that. */
export function addLayer(layers: FreeformLayer[], added: FreeformLayer): FreeformLayer[] {
  let { y } = added
  const isTaken = () => layers.some((layer) => Math.abs(layer.y - y) < DISTANCE / 2)
  while (isTaken() && y > DISTANCE) y -= DISTANCE
  return [...layers, { ...added, y }]
}

export const createTextLayer = (id = newId()): FreeformLayer =>
  mergeFreeformLayer(
    { id, text: 'Tiêu đề của bạn', strokeWidth: 6, effectIn: 'pop', effectOut: 'fade' },
    0,
  )

export const createImageLayer = (image: string, id?: string): FreeformLayer => ({
  ...createTextLayer(id),
  ...{ kind: 'image', image, text: '' },
  ...{ y: 0.3, width: 0.5, effectIn: 'zoom' },
})

export const createBoxLayer = (id?: string): FreeformLayer => ({
  ...createTextLayer(id),
  ...{ kind: 'box', background: '#0f172a', radius: 24, text: '' },
  ...{ y: 0.5, width: 0.8, effectIn: 'fade' },
})
