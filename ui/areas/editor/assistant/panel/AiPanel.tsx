import { useAtom } from '@xstate/store-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../../project/work'
import { EditorPanel } from '../../panels/EditorPanel'
import { editorWork } from '../../work/editorWork'
import { AutoCaptionPanel } from './AutoCaptionPanel'
import { CopyPanel } from './CopyPanel'
import { EditByChatPanel } from './EditByChatPanel'
import { EmptyTimeline } from './EmptyTimeline'

/** Has the assistant change the video, write its subtitles, and write what goes with it. */
export function AiPanel() {
  const { t } = useTranslation()
  const { assistant } = useWork(editorWork)
  const hasNews = useAtom(assistant.hasNews)
  useEffect(() => {
    if (!hasNews) return
    // Only once the page has told that the user is back: a project that has nothing to tell any more is closed.
    const seen = setTimeout(() => assistant.hasNews.set(false))
    return () => clearTimeout(seen)
  }, [assistant, hasNews])
  return (
    <EditorPanel
      title={t('videoEditor.aiPanel.title')}
      subtitle={t('videoEditor.aiPanel.subtitle')}
    >
      <EmptyTimeline />
      <EditByChatPanel />
      <AutoCaptionPanel />
      <CopyPanel />
    </EditorPanel>
  )
}
