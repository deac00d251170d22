/*
 * Asks for a name and a parent folder and creates a project from them. The hook holds the state of
 * the form and works out the full path; the fields get their parts of it, and the rest goes to the
 * form's frame. Beside creating, the dialog offers a project that already lies in the chosen
 * place, and both ways end in the same callback.
 */
import { usePrefetchQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Dialog, DialogHeader, DialogPopup, DialogTitle } from '../../../kit/overlays/Dialog'
import { driveStatusQuery } from '../../drive/driveHooks'
import { FoundProject } from './FoundProject'
import { ParentFolderPicker } from './ParentFolderPicker'
import { ProjectForm } from './ProjectForm'
import { ProjectNameField } from './ProjectNameField'
import { useCreateProjectDialog } from './useCreateProjectDialog'

interface CreateProjectDialogProps {
  open: boolean
  onOpenChange(open: boolean): void
  /** The id is null when the new project could not be opened. */
  onCreated(projectId: string | null): void
}

export function CreateProjectDialog({ open, onOpenChange, onCreated }: CreateProjectDialogProps) {
  const { t } = useTranslation()
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPopup>
        <DialogHeader>
          <DialogTitle>{t('projects.createNew')}</DialogTitle>
        </DialogHeader>
        <CreateForm onCreated={onCreated} />
      </DialogPopup>
    </Dialog>
  )
}

/**
 * Separate from the dialog, so that these hooks run when the popup renders its content and not
 * whenever the closed dialog is rendered.
 */
function CreateForm({ onCreated }: Pick<CreateProjectDialogProps, 'onCreated'>) {
  const { t } = useTranslation()
  // A null `fullPath` means that the form can't be submitted yet; it also hides the preview of the
  // path.
  const { name, setName, problem, parentPath, setParentPath, fullPath, ...form } =
    useCreateProjectDialog(onCreated)
  usePrefetchQuery(driveStatusQuery) // the offer that follows then knows at once what to say
  // The search for an existing project tries the full path before the parent, so one in the very
  // folder to be created is offered first. Without a full path the parent alone is searched, and
  // without a parent nothing is.
  return (
    <ProjectForm action={t('projects.create')} canSubmit={fullPath !== null} {...form}>
      <ProjectNameField name={name} problem={problem} onNameChange={setName} />
      <ParentFolderPicker parentPath={parentPath} onPick={setParentPath} />
      {fullPath && (
        <p className="wrap-anywhere text-muted-foreground text-sm">
          {t('projects.fullPathPreview', { path: fullPath })}
        </p>
      )}
      {parentPath && (
        <FoundProject
          folders={fullPath ? [fullPath, parentPath] : [parentPath]}
          onOpened={onCreated}
        />
      )}
    </ProjectForm>
  )
}
