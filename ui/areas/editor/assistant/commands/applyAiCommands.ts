import { clamp } from '../../../../../common/arithmetic'
import type { EditorClip } from '../../../../../common/editor'
import { canDetachAudioClip, detachAudio } from '../../document/assetClips'
import { deleteClips, duplicateClips } from '../../document/clipList'
import { endOf, SAME_SEC } from '../../document/clipTimes'
import { freezeAt, rippleDelete, splitClip, trimClipEdge, unfreeze } from '../../document/cutClips'
import {
  type ClipKind,
  changeClip,
  clipKind,
  type EditorDocument,
  findAsset,
  findClip,
  isLocked,
  isTimedAsset,
} from '../../document/editorDocument'
import { laneLabels } from '../../document/tracks'
import type { AiCommand, AiOperation } from './aiCommands'
import { FIELD_CHANGES } from './clipFields'
import { closeGaps, moveToLayer } from './clipLayers'
import { EDITOR_LIMITS } from './limits'
import { addOverlay } from './newOverlays'

type ClipOperation = keyof typeof FIELD_CHANGES | keyof typeof LIST_CHANGES

const PICTURES: ClipKind[] = ['video', 'image']
const SEEN: ClipKind[] = ['video', 'image', 'text', 'shape']
const HEARD: ClipKind[] = ['video', 'audio']
const ALL: ClipKind[] = ['video', 'image', 'audio', 'text', 'shape']

/** Sound on its own lane sets the length of the video, so nothing cuts it. */
const AI_OP_ALLOWED_KINDS: Record<ClipOperation, ClipKind[]> = {
  ...{ motion: PICTURES, color: PICTURES, effect: PICTURES, chroma: PICTURES },
  ...{ clearMotion: PICTURES, clearColor: PICTURES, clearEffect: PICTURES, clearChroma: PICTURES },
  ...{ pip: PICTURES, fit: PICTURES, crop: PICTURES, clearCrop: PICTURES },
  ...{ transition: SEEN, clearTransition: SEEN, exit: SEEN, clearExit: SEEN },
  ...{ transform: SEEN, layer: SEEN, split: SEEN, trim: SEEN, delete: SEEN },
  ...{ audioFx: HEARD, volume: HEARD, mute: HEARD },
  ...{ speed: ['video'], freeze: ['video'], clearFreeze: ['video'], reverse: ['video'] },
  ...{ detachAudio: ['video'], setText: ['text'], fade: ALL, move: ALL, duplicate: ALL },
}

/** The next document, or null where the command can't be followed. */
type Change<Op extends AiOperation> = (
  document: EditorDocument,
  clip: EditorClip,
  command: AiCommand<Op>,
) => EditorDocument | null

const LIST_CHANGES = {
  split(document, clip, { atSec }) {
    const shortest = Math.min(atSec - clip.startSec, endOf(clip) - atSec)
    if (shortest < EDITOR_LIMITS.clipMinSec - SAME_SEC) return null
    return splitClip(document, clip, atSec, [clip.id, crypto.randomUUID()])
  },
  trim: (document, clip, command) =>
    changeClip(document, clip.id, () => trimmed(document, clip, command)),
  delete: (document, { id }, { ripple }) =>
    ripple ? rippleDelete(document, id) : deleteClips(document, [id]),
  duplicate: (document, { id }) => duplicateClips(document, [id]),
  detachAudio: (document, clip) =>
    canDetachAudioClip(document, clip) ? detachAudio(document, clip.id) : null,
  layer: (document, clip, { to }) => moveToLayer(document, clip, to),
  freeze: (document, clip, { atSec }) =>
    freezeAt(
      unfreeze(document, clip.id),
      clip.id,
      clip.startSec + clamp(atSec, 0, clip.durationSec),
    ),
} satisfies { [Op in AiOperation]?: Change<Op> }

function trimmed(
  document: EditorDocument,
  clip: EditorClip,
  { inSec, durationSec = clip.durationSec }: AiCommand<'trim'>,
): EditorClip {
  const { clipMinSec, overlayMaxSec } = EDITOR_LIMITS
  const asset = findAsset(document, clip.assetId)
  let begun = clip
  let longest = overlayMaxSec
  if (isTimedAsset(asset)) {
    longest = Number.POSITIVE_INFINITY
    if (inSec !== undefined) {
      const least = clipMinSec * clip.speed
      const from = clamp(inSec, 0, Math.max(0, asset.durationSec - least))
      begun = {
        ...clip,
        reverse: undefined,
        inSec: from,
        outSec: from + least,
        durationSec: clipMinSec,
      }
    }
  }
  const endSec = clip.startSec + Math.min(durationSec, longest)
  const next = trimClipEdge(document, begun, 'end', endSec)
  return {
    ...{ ...next, reverse: clip.reverse },
    fadeInSec: Math.min(clip.fadeInSec, next.durationSec),
    fadeOutSec: Math.min(clip.fadeOutSec, next.durationSec),
  }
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
