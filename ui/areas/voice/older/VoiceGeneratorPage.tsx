/*
 * Switches between the list of a project's voices and the form that makes a new one. The page
 * creates the voice flow once and provides it through context, so list, form and table work on the
 * same jobs and settings. Which of the two views is shown hangs on the isCreating atom, which the
 * create and back buttons set.
 */
import { useAtom } from '@xstate/store-react'
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { VOICES_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { Button } from '../../../kit/controls/Button'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { useNews, useWork } from '../../../project/work'
import { useProjectVoices } from '../work/useProjectVoices'
import { useVoiceFlow, VoiceFlowContext } from '../work/voiceFlow'
import { countVoices } from '../work/voiceJob'
import { voiceWork } from '../work/voiceWork'
import { CreditBadge } from './CreditBadge'
import { VoiceCreateView } from './VoiceCreateView'
import { VoiceJobsTable } from './VoiceJobsTable'

/** One voice at a time, and a list of all that the project has. */
export function VoiceGeneratorPage() {
  const { t } = useTranslation()
  // Called above the switch, so going from the form to the list doesn't unmount the flow. The
  // header takes its balance from it directly, because this component stands outside the provider
  // that it renders.
  const flow = useProjectVoices()
  // This is the atom itself, not its value. The useAtom call in the markup subscribes to it; as
  // the condition, it runs on each render, as a hook must.
  const { isCreating } = useWork(voiceWork)
  useNews(voiceWork)
  return (
    <VoiceFlowContext value={flow}>
      <HeaderContent
        title={t('tools.voiceGenerator.name')}
        description={t('tools.voiceGenerator.description')}
        extra={<CreditBadge balance={flow.state.balance} className="text-sm" />}
      >
        {useAtom(isCreating) ? (
          <VoiceCreateView onBack={() => isCreating.set(false)} />
        ) : (
          <VoiceList onCreate={() => isCreating.set(true)} />
        )}
      </HeaderContent>
    </VoiceFlowContext>
  )
}

/**
 * Can only be used below VoiceFlowContext, from which both the heading and the table get their
 * jobs.
 */
function VoiceList({ onCreate }: { onCreate(): void }) {
  const { t } = useTranslation()
  // The folder button opens the voices folder inside the directory of the open project.
  const { dir } = useOpenProject()
  const { jobs } = useVoiceFlow().state
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <h2 className="grow font-heading font-semibold text-lg">
          {t('voice.listTitle', { count: countVoices(jobs) })}
        </h2>
        <OpenFolderButton path={joinHostPath(dir, VOICES_DIR)} />
        <Button size="sm" onClick={onCreate}>
          <Plus />
          {t('voice.createButton')}
        </Button>
      </div>
      <VoiceJobsTable />
    </section>
  )
}
