import type { ClipKind } from '../document/editorDocument'

/** The kinds of clips that each section is for, in the order in which they are shown. */
const KINDS = {
  text: ['text'],
  shape: ['shape'],
  layout: ['video', 'image', 'text', 'shape'],
  crop: ['video', 'image'],
  pip: ['video', 'image'],
  color: ['video', 'image'],
  chroma: ['video', 'image'],
  motion: ['video', 'image'],
  playback: ['video', 'audio'],
  sound: ['video', 'audio'],
  speed: ['video', 'audio'],
  audioFx: ['video', 'audio'],
  fade: ['video', 'image', 'audio', 'text', 'shape'],
} satisfies Record<string, ClipKind[]>

export type InspectorTool = keyof typeof KINDS

export const inspectorTools = (kind: ClipKind): InspectorTool[] =>
  (Object.keys(KINDS) as InspectorTool[]).filter((tool) =>
    (KINDS[tool] as ClipKind[]).includes(kind),
  )
