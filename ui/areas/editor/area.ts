import type { Area } from '../../project/area'
import { editorWork } from './work/editorWork'

/** The video that is put together by hand. */
export const editor: Area = { screens: {}, tools: [], work: editorWork, outputs: null }
