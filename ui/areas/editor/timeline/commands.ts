/*
 * Describes each timeline action once, as a record with its label, icon, optional keys, a test of
 * whether it can be done now and the code that does it. Most records get the last two from a
 * helper: one tries the change on the current document, the other only looks for selected clips
 * that may be changed. Both then hand the change to the edit action of the editor's work object.
 * Cut, copy and paste go through actions of their own instead. The shortcut listener looks
 * commands up by their keys, and a hook asks the test again as the document or the playhead
 * changes.
 */
import type { ParseKeys } from 'i18next'
import {
  ArrowLeftToLine,
  ArrowRightToLine,
  AudioLines,
  BetweenHorizontalStart,
  ClipboardPaste,
  Copy,
  CopyPlus,
  Eraser,
  type LucideIcon,
  Music,
  Scissors,
  SquareSplitHorizontal,
  TextSelect,
  Trash2,
} from 'lucide-react'
import { inBackground } from '../../../client/logging'
import { detachAudio } from '../document/assetClips'
import { deleteClips, selectAllClips } from '../document/clipList'
import { clipToSplit, splitAtPlayhead, trimToPlayhead } from '../document/cutClips'
import { type EditorDocument, primaryClip } from '../document/editorDocument'
import { duplicateClips, rippleDelete } from '../document/filmRow'
import { movableClipIds } from '../document/moveClips'
import { addTrack } from '../document/tracks'
import { clipboard } from '../work/editorClipboard'
import type { EditorWork } from '../work/editorWork'

/** What the user can do, however they ask for it: with a button, in a menu or by its keys. */
export interface EditorCommand {
  labelKey: ParseKeys
  /** On a button, where the whole name is too long. */
  wordKey?: ParseKeys
  icon: LucideIcon
  /** Such as "S" or "Mod+C", where "Mod" is Ctrl, or Cmd on a Mac. */
  keys?: string
  /**
   * Callers take this out of its object before they call it, so it must not use "this". It is
   * asked again while the video plays, so it must change nothing.
   */
  isPossible(work: EditorWork): boolean
  run(work: EditorWork): void
}

/** Possible wherever the document would be another one. */
const editing = (
  change: (document: EditorDocument, sec: number) => EditorDocument,
): Pick<EditorCommand, 'isPossible' | 'run'> => ({
  // The change is really carried out here and its result thrown away. A change must therefore have
  // no side effects, and must return the very same object when it has nothing to do: an equal copy
  // would count as possible.
  isPossible({ document, clock }) {
    return change(document.get(), clock.currentTime) !== document.get()
  },
  run: ({ actions, clock }) => actions.edit(change, clock.currentTime),
})

/** Possible wherever the user may change a selected clip. This is asked with each picture while the video plays. */
const editingSelected = (
  change: (document: EditorDocument, ids: string[]) => EditorDocument,
): Pick<EditorCommand, 'isPossible' | 'run'> => ({
  isPossible: ({ document }) => movableClipIds(document.get()).length > 0,
  // The ids come from the document that the edit passes in, so clips and selection belong to the
  // same state.
  run: ({ actions }) => actions.edit((document) => change(document, document.selectedClipIds)),
})

/**
 * The clip selected last counts: of ['a', 'b'] it is 'b'. Without a selection the changes still
 * get a string, not undefined.
 */
const primaryId = ({ selectedClipIds }: EditorDocument) => selectedClipIds.at(-1) ?? ''
const selectionOf = ({ document }: EditorWork) => document.get().selectedClipIds
const hasSelection = (work: EditorWork) => selectionOf(work).length > 0

/**
 * The shortcuts compare "keys" as exact text: a single letter in upper case, with "Mod+" before it
 * for Ctrl or Cmd. Shift is not told apart. If two commands had the same keys, the later one here
 * would win.
 */
export const COMMANDS = {
  split: {
    labelKey: 'videoEditor.timeline.split',
    icon: SquareSplitHorizontal,
    keys: 'S',
    ...editing(splitAtPlayhead),
  },
  trimStart: {
    labelKey: 'videoEditor.timeline.trimStart',
    icon: ArrowLeftToLine,
    keys: 'Q',
    ...editing((document, sec) => trimToPlayhead(document, primaryId(document), 'start', sec)),
  },
  trimEnd: {
    labelKey: 'videoEditor.timeline.trimEnd',
    icon: ArrowRightToLine,
    keys: 'W',
    ...editing((document, sec) => trimToPlayhead(document, primaryId(document), 'end', sec)),
  },
  ripple: {
    labelKey: 'videoEditor.timeline.ripple',
    wordKey: 'videoEditor.timeline.rippleWord',
    icon: Eraser,
    keys: 'Backspace',
    ...editingSelected(rippleDelete),
  },
  delete: {
    labelKey: 'videoEditor.timeline.delete',
    icon: Trash2,
    keys: 'Delete',
    ...editingSelected(deleteClips),
  },
  duplicate: {
    labelKey: 'videoEditor.timeline.duplicate',
    icon: CopyPlus,
    keys: 'Mod+D',
    ...editingSelected(duplicateClips),
  },
  detach: {
    labelKey: 'videoEditor.soundActions.detach',
    icon: AudioLines,
    ...editing((document) => detachAudio(document, primaryId(document))),
  },
  cut: {
    labelKey: 'videoEditor.timeline.cut',
    icon: Scissors,
    keys: 'Mod+X',
    isPossible: hasSelection,
    run: (work) => work.actions.cut(selectionOf(work)),
  },
  copy: {
    labelKey: 'videoEditor.timeline.copy',
    icon: Copy,
    keys: 'Mod+C',
    isPossible: hasSelection,
    run: (work) => work.actions.copy(selectionOf(work)),
  },
  paste: {
    labelKey: 'videoEditor.timeline.paste',
    icon: ClipboardPaste,
    keys: 'Mod+V',
    isPossible: () => clipboard.get().length > 0,
    // The command returns without waiting for the paste to finish.
    run: ({ actions }) => inBackground(actions.paste()),
  },
  selectAll: {
    labelKey: 'videoEditor.timeline.selectAll',
    icon: TextSelect,
    keys: 'Mod+A',
    isPossible: () => true,
    run: ({ actions }) => actions.edit(selectAllClips),
  },
  addTrack: {
    labelKey: 'videoEditor.timeline.addTrack',
    icon: BetweenHorizontalStart,
    ...editing((document) => addTrack(document, 'visual')),
  },
  addAudioTrack: {
    labelKey: 'videoEditor.timeline.addAudioTrack',
    icon: Music,
    ...editing((document) => addTrack(document, 'audio')),
  },
} satisfies Record<string, EditorCommand>

/** For the menu of a clip, where no other one is meant. */
export const SPLIT_THIS: EditorCommand = {
  ...COMMANDS.split,
  isPossible({ document, clock }) {
    const clip = primaryClip(document.get())
    // Without the first check, no selected clip and no clip to split would both be undefined, and
    // so count as equal.
    return clip !== undefined && clip === clipToSplit(document.get(), clock.currentTime)
  },
}
