/*
 * Plays a list of checked commands over an editor document, each one on the result of those before
 * it. A command is first pointed at the right clip by its alias, then tested against locked lanes,
 * voices and kinds of clips, and at last handed to the table that changes clips among others or
 * the one that changes a clip's own fields. Null means that it couldn't be followed: the document
 * then stays as it was and the command counts as skipped.
 */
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
import type { AiCommand, AiOperation } from './aiCommands'
import { type Change, LIST_CHANGES } from './clipChanges'
import { FIELD_CHANGES } from './clipFields'
import { closeGaps } from './clipLayers'
import { addOverlay } from './newOverlays'

/**
 * Keys the table of allowed kinds, so the compiler asks for an entry there whenever an operation
 * is added to either table of changes.
 */
type ClipOperation = keyof typeof FIELD_CHANGES | keyof typeof LIST_CHANGES

const PICTURES: ClipKind[] = ['video', 'image']
const SEEN: ClipKind[] = ['video', 'image', 'text', 'shape']
const HEARD: ClipKind[] = ['video', 'audio']
const ALL: ClipKind[] = ['video', 'image', 'audio', 'text', 'shape']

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
  split: ALL,
  trim: ALL,
  delete: ALL,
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

/** A voice sets the length of the video, so nothing cuts it. */
const CUTS: AiOperation[] = ['split', 'trim', 'delete']

/** With the ids that its clips have in the document, also that of the new one. */
export type AppliedCommand = AiCommand & { made?: string }

export interface AiApplyResult {
  document: EditorDocument
  applied: AppliedCommand[]
  /** How many couldn't be followed. */
  skipped: number
}

interface Surroundings {
  playheadSec: number
  /** The sounds in which somebody speaks. */
  spokenClipIds: string[]
}

/** Follows one command after the other. Whatever the document doesn't allow is left out. */
export function applyAiCommands(
  document: EditorDocument,
  commands: AiCommand[],
  { playheadSec, spokenClipIds }: Surroundings,
): AiApplyResult {
  // Read once from the document as given, because the assistant knows the lanes by these labels,
  // whatever lanes are added on the way.
  const lanes = new Map([...laneLabels(document.tracks)].map(([id, label]) => [label, id]))
  const aliases = new Map<string, string>()
  const spoken = new Set(spokenClipIds)
  const applied: AppliedCommand[] = []
  let latest = document
  for (const given of commands) {
    // An alias counts only from the command after the one that made it; a name that is no alias is
    // taken for an id.
    const command =
      'clipId' in given ? { ...given, clipId: aliases.get(given.clipId) ?? given.clipId } : given
    const next = applyAiCommand(latest, command, { lanes, spoken, playheadSec })
    if (!next) continue
    const { clips } = latest
    // A new clip is known by an id that the previous document doesn't have, so changes must keep
    // the ids of the clips they alter.
    const made = next.clips.find(({ id }) => !clips.some((clip) => clip.id === id))?.id
    if (made && 'as' in command && command.as) aliases.set(command.as, made)
    // Otherwise a voice could be copied and the copy cut.
    if (made && 'clipId' in command && spoken.has(command.clipId)) spoken.add(made)
    applied.push({ ...command, ...(made && { made }) })
    latest = next
  }
  // The selection is that of the given document, even if a change has set another.
  return {
    document: { ...latest, selectedClipIds: document.selectedClipIds },
    applied,
    skipped: commands.length - applied.length,
  }
}

interface AiApplyContext {
  /** The ids of the lanes by their labels, as the assistant knows them. */
  lanes: Map<string, string>
  spoken: Set<string>
  playheadSec: number
}

function applyAiCommand(
  document: EditorDocument,
  command: AiCommand,
  { lanes, spoken, playheadSec }: AiApplyContext,
): EditorDocument | null {
  if (command.op === 'closeGaps') {
    if (command.track === undefined) return closeGaps(document)
    const lane = lanes.get(command.track)
    // An unknown label has to end here, because `closeGaps` without a lane would work on several
    // lanes at once.
    return lane ? closeGaps(document, lane) : null
  }
  if (!('clipId' in command)) return addOverlay(document, command, playheadSec)
  const clip = findClip(document, command.clipId)
  if (!clip || isLocked(document, clip)) return null
  if (CUTS.includes(command.op) && spoken.has(clip.id)) return null
  if (!AI_OP_ALLOWED_KINDS[command.op].includes(clipKind(document, clip))) return null
  const changeList: Change<never> | undefined =
    LIST_CHANGES[command.op as keyof typeof LIST_CHANGES]
  if (changeList) return changeList(document, clip, command as never)
  const changeFields = FIELD_CHANGES[command.op as keyof typeof FIELD_CHANGES]
  const asset = findAsset(document, clip.assetId)
  // A field that the change returns as undefined overwrites the old value, which is how the clear
  // commands work.
  return changeClip(document, clip.id, (own) => ({
    ...own,
    ...changeFields(own, command as never, asset),
  }))
}
