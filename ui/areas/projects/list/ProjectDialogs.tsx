/*
 * Shows the dialogs that rename a project and take it off the list. Both hand their change to
 * changeProjects, which waits until the list is known, sends the event and waits for the list
 * again, so isPending covers the whole way. They differ in what a refusal does: the rename dialog
 * stays open and shows it in the form, while the delete dialog closes on either outcome and leaves
 * the refusal to a toast.
 */
import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import type { ProjectMeta } from '../../../../common/projects'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { Dialog, DialogHeader, DialogPopup, DialogTitle } from '../../../kit/overlays/Dialog'
import { ProjectsContext } from '../../../project/projectsMachine'
import { losses } from '../../../project/work'
import { useVideosWait } from '../../tiktok/useVideosWait'
import { changeProjects } from './changeProjects'
import { ProjectForm } from './ProjectForm'
import { ProjectNameField } from './ProjectNameField'
import { checkProjectName } from './projectName'
import { useProjectsTexts, useRefusalText } from './projectsTexts'

interface ProjectDialogProps {
  project: ProjectMeta
  open: boolean
  onClose(): void
}

export function RenameProjectDialog({ project, open, onClose }: ProjectDialogProps) {
  const { t } = useTranslation()
  return (
    <Dialog open={open} onOpenChange={onClose}>
      <DialogPopup>
        <DialogHeader>
          <DialogTitle>{t('projects.rename')}</DialogTitle>
        </DialogHeader>
        <RenameForm project={project} onDone={onClose} />
      </DialogPopup>
    </Dialog>
  )
}

function RenameForm({ project, onDone }: { project: ProjectMeta; onDone(): void }) {
  const { t } = useTranslation()
  const texts = useProjectsTexts()
  const refusalText = useRefusalText()
  const actor = ProjectsContext.useActorRef()
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const [name, setName] = useState(project.name)
  // The project's own name is left out, so that it may keep its name or change only the case of
  // its letters: "Clips" may become "CLIPS" without counting as a duplicate.
  const others = projects.filter(({ id }) => id !== project.id).map((other) => other.name)
  const problem = checkProjectName(name, others)
  const rename = useMutation({
    mutationFn: (newName: string) =>
      changeProjects(actor, { type: 'RENAME_PROJECT', projectId: project.id, newName }),
    onSuccess: onDone,
  })
  // The error of the last attempt is shown only while the field still holds the name it was about.
  // After "Summer" is refused, typing "Summer 2" hides the message, and going back to "Summer"
  // shows it again.
  const isRefused = rename.error && rename.variables === name.trim()
  return (
    <ProjectForm
      action={t('projects.rename')}
      canSubmit={problem === null}
      isPending={rename.isPending}
      refusal={isRefused ? refusalText(rename.error, texts.notRenamed) : null}
      onSubmit={() => rename.mutate(name.trim())}
    >
      <ProjectNameField name={name} problem={problem} onNameChange={setName} />
    </ProjectForm>
  )
}

/** The project leaves the list; its folder stays. */
export function DeleteProjectDialog({ project, open, onClose }: ProjectDialogProps) {
  const { t } = useTranslation()
  const texts = useProjectsTexts()
  const refusalText = useRefusalText()
  const projects = ProjectsContext.useActorRef()
  const isOpen = ProjectsContext.useSelector(
    ({ context }) => context.activeProjectId === project.id,
  )
  const doVideosWait = useVideosWait(open, ({ projectId }) => projectId === project.id)
  // losses() is asked only when this project is the active one. A set keeps a text from being said
  // twice, should the key for waiting videos be among the losses already.
  const lost = new Set(isOpen ? losses() : [])
  if (doVideosWait) lost.add('tiktok.uploader.runStops')
  const remove = useMutation({
    mutationFn: () =>
      changeProjects(projects, {
        type: 'DELETE_PROJECT',
        projectId: project.id,
        deleteFiles: false,
      }),
    onError: (refusal) => toast.error(refusalText(refusal, texts.notRemoved)),
    onSettled: onClose,
  })
  return (
    <Confirmation
      open={open}
      onOpenChange={onClose}
      title={t('projects.delete')}
      description={[
        t('projects.deleteConfirmMessage', { name: project.name }),
        texts.folderStays,
        ...[...lost].map((loss) => t(loss)),
      ].join(' ')}
      cancel={t('projects.cancel')}
    >
      <Button variant="destructive" loading={remove.isPending} onClick={() => remove.mutate()}>
        {t('projects.removeFromList')}
      </Button>
    </Confirmation>
  )
}
