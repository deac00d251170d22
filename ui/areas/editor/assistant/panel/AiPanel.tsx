import { useTranslation } from 'react-i18next'
import { EditorPanel } from '../../panels/EditorPanel'
import { AutoCaptionPanel } from './AutoCaptionPanel'
import { CopyPanel } from './CopyPanel'
import { EditByChatPanel } from './EditByChatPanel'

/** Has the assistant change the video, write its subtitles, and write what goes with it. */
export function AiPanel() {
  const { t } = useTranslation()
  return (
    <EditorPanel
      title={t('videoEditor.aiPanel.title')}
      subtitle={t('videoEditor.aiPanel.subtitle')}
    >
      <EditByChatPanel />
      <AutoCaptionPanel />
      <CopyPanel />
    </EditorPanel>
  )
}
