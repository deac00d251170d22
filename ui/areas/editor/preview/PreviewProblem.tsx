import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { useFileProblemText } from '../../../media/fileProblems'
import { useMediaTexts } from '../../../media/mediaTexts'
import { VideoProblemNotice } from '../../../media/VideoProblemNotice'
import { viewingCopies } from '../../../media/viewingCopies'
import { useWork } from '../../../project/work'
import { findAsset } from '../document/editorDocument'
import { editorWork } from '../work/editorWork'
import { useSeenClips } from './useSeenClips'

/** Names the file that should be seen now, but isn't, and says why. */
export function PreviewProblem() {
  const { t } = useTranslation()
  const texts = useMediaTexts()
  const problemText = useFileProblemText()
  const copies = useAtom(viewingCopies)
  const document = useAtom(useWork(editorWork).document)
  const file = useSeenClips()
    .flatMap(({ assetId }) => findAsset(document, assetId) ?? [])
    .findLast(({ filePath, fault }) => {
      const copy = copies.get(filePath ?? '')
      return fault || (copy && !copy.file)
    })
  if (!file) return null

  const { name, fault, filePath, kind } = file
  const copy = copies.get(filePath ?? '')
  const reason = fault
    ? (problemText(fault) ?? t(`exportWorkflow.fault.${fault}`))
    : copy?.failure && (problemText(copy.failure) ?? texts.unplayable)
  return (
    <VideoProblemNotice
      problem={{
        text: `${name}: ${reason ?? (kind === 'image' ? texts.copyingPhoto : texts.copying)}`,
        percent: reason || kind === 'image' ? undefined : copy?.percent,
      }}
      className="pointer-events-none absolute inset-x-0 top-0 max-h-full overflow-hidden bg-black/80 px-4 text-white wrap-anywhere"
    />
  )
}
