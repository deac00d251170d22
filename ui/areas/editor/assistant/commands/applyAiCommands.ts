import {
  type ClipKind,
  changeClip,
  clipKind,
  type EditorDocument,
  findAsset,
  findClip,
  isLocked,
} from '../../document/editorDocument'
import { laneLabels } from '../../document/tracks'
import type { AiCommand } from './aiCommands'
import { type Change, LIST_CHANGES } from './clipChanges'
import { FIELD_CHANGES } from './clipFields'
import { closeGaps } from './clipLayers'
import { addOverlay } from './newOverlays'

type ClipOperation = keyof typeof FIELD_CHANGES | keyof typeof LIST_CHANGES

const PICTURES: ClipKind[] = ['video', 'image']
const SEEN: ClipKind[] = ['video', 'image', 'text', 'shape']
const HEARD: ClipKind[] = ['video', 'audio']
const ALL: ClipKind[] = ['video', 'image', 'audio', 'text', 'shape']

/** Sound on its own lane sets the length of the video, so nothing cuts it. */
const AI_OP_ALLOWED_KINDS: Record<ClipOperation, ClipKind[]> = {
  motion: PICTURES,
  color: PICTURES,
  effect: PICTURES,
  chroma: PICTURES,
  clearMotion: PICTURES,
  clearColor: PICTURES,
  clearEffect: PICTURES,
  clearChroma: PICTURES,
  pip: PICTURES,
  fit: PICTURES,
  crop: PICTURES,
  clearCrop: PICTURES,
  transition: SEEN,
  clearTransition: SEEN,
  exit: SEEN,
  clearExit: SEEN,
  transform: SEEN,
  layer: SEEN,
  split: SEEN,
  trim: SEEN,
  delete: SEEN,
  audioFx: HEARD,
  volume: HEARD,
  mute: HEARD,
  speed: ['video'],
  freeze: ['video'],
  clearFreeze: ['video'],
  reverse: ['video'],
  detachAudio: ['video'],
  setText: ['text'],
  fade: ALL,
  move: ALL,
  duplicate: ALL,
}

export interface AiApplyResult {
  document: EditorDocument
  applied: AiCommand[]
  /** How many couldn't be followed. */
  skipped: number
}

/** Follows one command after the other. Whatever the document doesn't allow is left out. */
export function applyAiCommands(
  document: EditorDocument,
  commands: AiCommand[],
  playheadSec: number,
): AiApplyResult {
  const lanes = new Map([...laneLabels(document.tracks)].map(([id, label]) => [label, id]))
  const aliases = new Map<string, string>()
  const applied: AiCommand[] = []
  let latest = document
  for (const command of commands) {
    const next = applyAiCommand(latest, command, { lanes, aliases, playheadSec })
    if (!next) continue
    const { clips } = latest
    const added = next.clips.find(({ id }) => !clips.some((clip) => clip.id === id))
    if ('as' in command && command.as && added) aliases.set(command.as, added.id)
    applied.push(command)
    latest = next
  }
  return {
    document: { ...latest, selectedClipIds: document.selectedClipIds },
    applied,
    skipped: commands.length - applied.length,
  }
}

interface AiApplyContext {
  /** The ids of the lanes by their labels, as the assistant knows them. */
  lanes: Map<string, string>
  /** The ids of new clips by the names that the assistant gave them. */
  aliases: Map<string, string>
  playheadSec: number
}

function applyAiCommand(
  document: EditorDocument,
  command: AiCommand,
  { lanes, aliases, playheadSec }: AiApplyContext,
): EditorDocument | null {
  if (command.op === 'closeGaps') {
    if (command.track === undefined) return closeGaps(document)
    const lane = lanes.get(command.track)
    return lane ? closeGaps(document, lane) : null
  }
  if (!('clipId' in command)) return addOverlay(document, command, playheadSec)
  const clip = findClip(document, aliases.get(command.clipId) ?? command.clipId)
  if (!clip || isLocked(document, clip)) return null
  if (!AI_OP_ALLOWED_KINDS[command.op].includes(clipKind(document, clip))) return null
  const changeList: Change<never> | undefined =
    LIST_CHANGES[command.op as keyof typeof LIST_CHANGES]
  if (changeList) return changeList(document, clip, command as never)
  const changeFields = FIELD_CHANGES[command.op as keyof typeof FIELD_CHANGES]
  const asset = findAsset(document, clip.assetId)
  return changeClip(document, clip.id, (own) => ({
    ...own,
    ...changeFields(own, command as never, asset),
  }))
}
