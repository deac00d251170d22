/*
 * Lists the titled videos of the open project with their folder, a text for an empty list and the
 * question before deleting. It appears both as the start page of the tool and below the editor.
 */
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { useOpenProject } from '../../../project/activeProject'
import { OutputList } from '../../../project/outputs/OutputList'
import { useOutputsSince } from '../../../project/outputs/workflowOutputs'
import { useTitleWorkflow } from '../workflow/titleWorkflow'

/** All videos of the project that have got titles. */
export function TitleCardResults({ onCreate }: { onCreate?(): void }) {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  // Takes the rendering state along, so the hook learns when an export starts and ends.
  const files = useOutputsSince(dir, 'titled', 0, useTitleWorkflow().state.rendering)
  // The button to create shows only if onCreate is given: the start page passes it, the editor,
  // where the user is creating already, doesn't.
  return (
    <OutputList
      title={t('autoThumbnail.resultsTitle', { count: files.length })}
      folder={joinHostPath(dir, TITLE_CARD_DIR)}
      files={files}
      label={t('autoThumbnail.colVideo')}
      create={onCreate && { label: t('autoThumbnail.createAction'), icon: Plus, onCreate }}
      empty={{
        title: t('autoThumbnail.resultsEmptyTitle'),
        description: t('autoThumbnail.resultsEmptyDesc'),
      }}
      question={{
        title: t('autoThumbnail.deleteConfirmTitle'),
        description: t('autoThumbnail.deleteConfirmMessage'),
      }}
    />
  )
}
