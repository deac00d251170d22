/*
 * Makes the timeline's commands findable in the tool search. A fixed table names the commands with
 * their search words and what each may lack; `timelineTools` joins it with the command's own
 * label, check and action. The result describes one moment, so it has to be asked for again once
 * the selection, the playhead or the document changes.
 */
import { i18n } from '../../../i18n/i18n'
import { isLocked, primaryClip } from '../document/editorDocument'
import { COMMANDS } from '../timeline/commands'
import type { EditorWork } from '../work/editorWork'
import type { ToolEntry } from './toolRegistry'

interface FindableCommand extends Pick<ToolEntry, 'tab' | 'keywords'> {
  name: keyof typeof COMMANDS
  /** Where it isn't possible. */
  needs?: 'clip' | 'playhead' | 'clipAtPlayhead' | 'clipWithSound'
}

/**
 * `as const` keeps the exact names, from which the translation keys are formed, while `satisfies`
 * still checks each entry. Entries without `needs` require no clip.
 */
const FINDABLE = [
  { name: 'split', keywords: 'tách cắt đoạn chia đôi split cut divide', needs: 'playhead' },
  {
    name: 'trimStart',
    keywords: 'cắt bớt bỏ phần đầu rút ngắn trim cut shorten beginning',
    needs: 'clipAtPlayhead',
  },
  {
    name: 'trimEnd',
    keywords: 'cắt bớt bỏ phần cuối rút ngắn trim cut shorten',
    needs: 'clipAtPlayhead',
  },
  { name: 'delete', keywords: 'xoá bỏ đoạn delete remove clip', needs: 'clip' },
  { name: 'ripple', keywords: 'xoá bỏ đoạn delete remove clip', needs: 'clip' },
  { name: 'duplicate', keywords: 'nhân đôi sao chép lặp lại duplicate copy repeat', needs: 'clip' },
  {
    name: 'detach',
    tab: 'sound',
    keywords: 'tách tiếng âm thanh lấy tiếng detach separate extract audio sound',
    needs: 'clipWithSound',
  },
  { name: 'addTrack', keywords: 'thêm dòng lớp hình track layer lane' },
  {
    name: 'addAudioTrack',
    tab: 'sound',
    keywords: 'thêm dòng lớp tiếng âm thanh track layer lane sound',
  },
] as const satisfies FindableCommand[]

/** What can be done on the timeline, and what it needs where it can't be done now. */
export function timelineTools(work: EditorWork): ToolEntry[] {
  const document = work.document.get()
  const clip = primaryClip(document)
  // False without a selected clip, so the plain need is named then.
  const hasLocked = clip !== undefined && isLocked(document, clip)
  return FINDABLE.map(({ name, ...findable }: (typeof FINDABLE)[number] & FindableCommand) => {
    const command = COMMANDS[name]
    // Names the obstacle to explain. With a clip on a locked track selected, 'delete' says
    // 'unlockedTrack' rather than 'clip', since a clip is selected already. 'split' keeps
    // 'playhead'. Either text is used only if the command isn't possible now.
    const needs = hasLocked && findable.needs !== 'playhead' ? 'unlockedTrack' : findable.needs
    return {
      ...findable,
      id: `timeline-${name}`,
      group: 'timeline',
      labelKey: command.labelKey,
      hintKey: `videoEditor.toolSearch.hint.${name}`,
      needs:
        needs && !command.isPossible(work)
          ? i18n.t(`videoEditor.toolSearch.needs.${needs}`)
          : undefined,
      // Runs on the work passed in, so it acts on the document as it is when chosen, not as it was
      // when listed.
      open: () => command.run(work),
    }
  })
}
