/*
 * Offers two ways to be rid of a project behind one question: deleting it with its files, or only
 * taking it off the list. Both run the same mutation and differ in the flag they pass. However it
 * ends, the projects are refreshed and the question closes.
 */
import { useMutation } from '@tanstack/react-query'
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { isFailure } from '../../../common/errors'
import type { ProjectMeta } from '../../../common/projects'
import { AppMachineContext } from '../../app/appMachine'
import { invokeDeleteProject } from '../../app/client/ipcClient'
import { Button } from '../../kit/controls/Button'
import { IconAction } from '../../kit/controls/IconAction'
import { Confirmation } from '../../kit/overlays/Confirmation'
import { useHomeTexts } from './homeTexts'

export function DeleteProject({ project }: { project: ProjectMeta }) {
  const { t } = useTranslation()
  const texts = useHomeTexts()
  const app = AppMachineContext.useActorRef()
  const [asking, setAsking] = useState(false)
  // Both buttons are disabled while this is pending, so the other choice can't be sent on top of
  // the first.
  const remove = useMutation({
    // True comes from the button that deletes permanently, false from the one that only removes
    // the project from the list.
    mutationFn: (deleteFiles: boolean) => invokeDeleteProject(project.id, deleteFiles),
    // Told in a toast, as the question closes after a failure too.
    onError: (error) =>
      toast.error(isFailure(error, 'SilentFolderError') ? texts.driveSilent : texts.notRemoved),
    onSettled: () => {
      app.send({ type: 'REFRESH_PROJECTS' })
      setAsking(false)
    },
  })
  return (
    <>
      <IconAction label={t('projects.delete')} onClick={() => setAsking(true)}>
        <Trash2 />
      </IconAction>
      <Confirmation
        open={asking}
        onOpenChange={setAsking}
        title={t('projects.delete')}
        description={t('projects.deleteConfirmMessage', { name: project.name })}
        cancel={t('projects.cancel')}
      >
        <Button
          variant="destructive-outline"
          disabled={remove.isPending}
          onClick={() => remove.mutate(true)}
        >
          {t('projects.deletePermanently')}
        </Button>
        <Button disabled={remove.isPending} onClick={() => remove.mutate(false)}>
          {t('projects.removeFromList')}
        </Button>
      </Confirmation>
    </>
  )
}
