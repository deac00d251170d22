/*
 * Shows one notice over the preview when a file that belongs to the current moment has a fault or
 * has no viewing copy ready. Files of heard and seen clips are looked up in the document and
 * matched by path with viewingCopies; the notice then gives the fault, the failure of the copy or
 * its progress. A file with a fault also gets a button to find it again.
 */
import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { useFileProblemText } from '../../../media/fileProblems'
import { useMediaTexts } from '../../../media/mediaTexts'
import { VideoProblemNotice } from '../../../media/VideoProblemNotice'
import { viewingCopies } from '../../../media/viewingCopies'
import { useWork } from '../../../project/work'
import { findAsset } from '../document/editorDocument'
import { FindFileButton } from '../media/FindFileButton'
import { editorWork } from '../work/editorWork'
import { useHeardClips, useSeenClips } from './useSeenClips'

/**
 * Keys into the media texts by kind of file, for a copy that is still being made.
 */
const COPYING = { video: 'copying', image: 'copyingPhoto', audio: 'copyingSound' } as const

/** Names the file that should be seen or heard now, but isn't, and says why. */
export function PreviewProblem() {
  const { t } = useTranslation()
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  const copies = useAtom(viewingCopies)
  const document = useAtom(useWork(editorWork).document)
  // A clip without a known asset adds nothing: flatMap drops the empty list.
  const filesOf = (clips: EditorClip[]) =>
    clips.flatMap(({ assetId }) => findAsset(document, assetId) ?? [])
  // One that has lost its file is marked as such; here it would hide a part of the picture all the time.
  const sounds = filesOf(useHeardClips()).filter(({ kind, fault }) => kind === 'audio' && !fault)
  // Seen files come after sounds and the search runs from the end, so a problem in the picture
  // goes before one in the sound. A copy without a file is either still being made or has failed.
  const file = [...sounds, ...filesOf(useSeenClips())].findLast(({ filePath, fault }) => {
    const copy = copies.get(filePath ?? '')
    return fault || (copy && !copy.file)
  })
  // All hooks are called above this line, so returning early doesn't change their order between
  // renders.
  if (!file) return null

  const { name, kind, fault, filePath } = file
  const isSound = kind === 'audio'
  const copy = copies.get(filePath ?? '')
  const unplayable = isSound ? texts.unplayableSound : texts.unplayable
  // A fault goes before a failed copy, and each has a general text for when problemText knows
  // none. No reason at all means that copying goes on; only then is a percentage passed, and for
  // images not even then.
  const reason = fault
    ? (problemText(fault) ?? t(`exportWorkflow.fault.${fault}`))
    : copy?.failure && (problemText(copy.failure) ?? unplayable)
  return (
    <VideoProblemNotice
      problem={{
        text: `${name}: ${reason ?? texts[COPYING[kind]]}`,
        percent: reason || kind === 'image' ? undefined : copy?.percent,
      }}
      className={`pointer-events-none absolute inset-x-0 top-0 max-h-full overflow-hidden bg-black/80 px-4 text-white wrap-anywhere ${isSound ? 'gap-2 py-3' : ''}`}
    >
      {fault && (
        <FindFileButton
          asset={file}
          className="pointer-events-auto"
          onPointerDown={(event) => event.stopPropagation()} // the clip below it isn't meant
        />
      )}
    </VideoProblemNotice>
  )
}
