import { useAtom } from '@xstate/store-react'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { baseName } from '../../../kit/format'
import { useReveal } from '../../../media/useReveal'
import { OpenProjectContext } from '../../../project/activeProject'
import { useNextStep } from '../../../project/nextStep/useNextStep'
import { workIn } from '../../../project/work'
import { editorWork } from '../work/editorWork'
import { madeFilesOf } from './exportFormats'
import { exportNews, OUTCOME_TOAST } from './outcomeToast'
import { useNextTools } from './useNextTools'

/** Tells on any screen that a file is finished, and leads on with it. It draws nothing. */
export function ExportNews() {
  const news = useAtom(exportNews)
  return (
    news && (
      <OpenProjectContext value={news.project}>
        <ExportToast dir={news.project.dir} path={news.path} />
      </OpenProjectContext>
    )
  )
}

function ExportToast({ dir, path }: { dir: string; path: string }) {
  const { t } = useTranslation()
  const reveal = useReveal()
  const { send } = useNextStep()
  const [next] = useNextTools(path)
  const tell = useEffectEvent(() => {
    const folder = {
      label: t('videoEditor.exportDialog.openFolder'),
      onClick: () => void reveal(path),
    }
    const goOn = next &&
      !next.pools && {
        label: t(next.menuNameKey ?? next.nameKey),
        onClick() {
          workIn(dir, editorWork)?.actions.closeExport() // the editor need not tell it once more
          send(next.id, [path])
        },
      }
    const context = madeFilesOf(path) === 'voice' ? 'sound' : undefined
    toast.success(t('videoEditor.exportDialog.successTitle', { context }), {
      id: OUTCOME_TOAST,
      description: baseName(path),
      action: goOn || folder,
      cancel: goOn && folder,
      duration: 20_000,
      closeButton: true, // it may lie over what the user is reading
      classNames: { description: 'truncate' }, // on one line with the buttons; the user gave the name
    })
  })
  useEffect(() => {
    tell()
    exportNews.set(null)
  }, [])
  return null
}
