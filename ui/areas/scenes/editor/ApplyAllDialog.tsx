/*
 * Asks for confirmation before one video's edits are copied to others. The dialog lists the edits
 * and the names of the videos that would get them, but copies nothing itself: confirming closes it
 * and calls `onConfirm`, and cancelling just closes it. Whether it is open is left to the
 * `AlertDialog` parts, so there is no state here to keep in step.
 */
import { CopyCheck } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { baseEditedTools, EDIT_TOOL_IDS } from '../../../../common/scenes/edits'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import {
  AlertDialog,
  AlertDialogClose,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogPopup,
  AlertDialogTitle,
  AlertDialogTrigger,
} from '../../../kit/overlays/AlertDialog'
import type { SceneVideo } from '../work/sceneVideo'
import { useToolTexts } from './toolTexts'

interface ApplyAllDialogProps {
  video: SceneVideo
  /**
   * Must not contain `video` itself: nothing here filters it out, and the length is the count
   * given in the title, the heading and the confirm button.
   */
  others: SceneVideo[]
  /**
   * Blocks the button that opens the dialog; it doesn't close one that is open already or disable
   * its confirm button.
   */
  disabled: boolean
  onConfirm(): void
}

/** Shows what the other videos would get of this one, and asks before they do. */
export function ApplyAllDialog({ video, others, disabled, onConfirm }: ApplyAllDialogProps) {
  const { t } = useTranslation()
  // Names are for reading only. The list below uses the full path as its key, since two videos in
  // different folders can share a file name.
  const name = baseName(video.path)
  const count = others.length
  return (
    <AlertDialog>
      <AlertDialogTrigger render={<Button variant="outline" disabled={disabled} />}>
        <CopyCheck />
        {t('editWorkflow.applyAll')}
      </AlertDialogTrigger>
      <AlertDialogPopup>
        <AlertDialogHeader>
          <AlertDialogTitle>{t('editWorkflow.applyAllTitle', { name, count })}</AlertDialogTitle>
          <AlertDialogDescription>{t('editWorkflow.applyAllDesc')}</AlertDialogDescription>
        </AlertDialogHeader>
        <div className="grid min-h-0 grid-cols-1 gap-4 overflow-y-auto px-6 pb-6 text-sm">
          <section className="grid gap-2">
            <h3 className="truncate font-medium">{t('editWorkflow.applyAllEdits', { name })}</h3>
            <EditsSummaryList edits={video.edits} />
          </section>
          <section className="grid gap-2">
            <h3 className="font-medium">{t('editWorkflow.applyAllTargets', { count })}</h3>
            <ul className="flex max-h-32 flex-wrap gap-1.5 overflow-y-auto">
              {others.map(({ path }) => (
                <li key={path} className="flex max-w-40 rounded-md bg-muted px-2 py-0.5 text-xs">
                  <CutText>{baseName(path)}</CutText>
                </li>
              ))}
            </ul>
          </section>
        </div>
        <AlertDialogFooter>
          <AlertDialogClose render={<Button variant="outline" />}>
            {t('editWorkflow.cancel')}
          </AlertDialogClose>
          <AlertDialogClose render={<Button />} onClick={onConfirm}>
            {t('editWorkflow.applyAllConfirm', { count })}
          </AlertDialogClose>
        </AlertDialogFooter>
      </AlertDialogPopup>
    </AlertDialog>
  )
}

/** All that is copied; what the user has changed stands out. */
function EditsSummaryList({ edits }: Pick<SceneVideo, 'edits'>) {
  const { t } = useTranslation()
  // `values` holds a function for each tool that turns the edits into readable text. A tool added
  // to `EDIT_TOOL_IDS` needs one there, and a name under `editWorkflow.tool`.
  const { values } = useToolTexts()
  // Tools named in this list are set in bold and the others stay muted, so unchanged settings are
  // still listed. `trim` gets no row, whether it was changed or not.
  const changed = baseEditedTools(edits, 0)
  return (
    <dl className="grid grid-cols-[auto_1fr] gap-x-6 gap-y-1">
      {EDIT_TOOL_IDS.map(
        (tool) =>
          tool !== 'trim' && (
            <div key={tool} className="contents">
              <dt className="text-muted-foreground">{t(`editWorkflow.tool.${tool}`)}</dt>
              <dd className={changed.includes(tool) ? 'font-semibold' : 'text-muted-foreground'}>
                {values[tool](edits)}
              </dd>
            </div>
          ),
      )}
    </dl>
  )
}
