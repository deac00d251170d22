import { z } from 'zod'
import { flag, text } from '../checks'
import { type FreeformConfig, textOfLayer } from './freeformConfig'

/** Of a design that a user keeps at the online service. */
export const SAVED_TEMPLATE_NAME_MAX = 60

/** A picture would be full of it, and a browser takes long to draw more. */
const LONGEST_TITLE = 2000

/** Whether a text, which may come from anybody, can be one of a title. */
export const isTitleText = (text: string): boolean => text.length <= LONGEST_TITLE

/** Whether a design, which may come from anybody, can be a title. */
export const isTitle = (design: FreeformConfig): boolean =>
  design.layers.every((layer) => isTitleText(textOfLayer(design, layer)))

/** Where the service has the pictures of these designs. Whoever knows an address there sees the picture. */
export const TEMPLATE_IMAGES = '/server/title-templates/image/'

/** A design as the service tells of it to a member of its team. */
export const savedTemplateRecord = z.object({
  id: text,
  name: text,
  templateId: text,
  /** The design as JSON. */
  config: text,
  shared: flag.catch(false),
  /** Of the user who asks. */
  mine: flag.catch(false),
  ownerName: text.catch(''),
})
export type SavedTemplateRecord = z.infer<typeof savedTemplateRecord>
