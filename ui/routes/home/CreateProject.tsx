/*
 * Lets the user create a project from a dialog that asks for a name and a parent folder. The outer
 * component holds only whether the dialog is open; the form holds the entries and the request. On
 * success the form empties the name, has the application's machine refresh the projects and then
 * calls back to close the dialog. On failure the dialog stays open and tells the reason, for as
 * long as the entries are those that were tried.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { CircleAlert, Plus } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isFailure, type NameRefusal } from '../../../common/errors'
import { AppMachineContext } from '../../app/appMachine'
import {
  invokeAppGetDocumentsPath,
  invokeCreateProject,
  invokeDialogOpen,
} from '../../app/client/ipcClient'
import { Alert, AlertDescription } from '../../kit/content/Alert'
import { Button } from '../../kit/controls/Button'
import { Input } from '../../kit/controls/Input'
import { Label } from '../../kit/controls/Label'
import {
  Dialog,
  DialogClose,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
  DialogTrigger,
} from '../../kit/overlays/Dialog'
import { useHomeTexts } from './homeTexts'

export function CreateProject() {
  const { t } = useTranslation()
  const [open, setOpen] = useState(false)
  return (
    <Dialog open={open} onOpenChange={setOpen}>
      <DialogTrigger render={<Button />}>
        <Plus />
        {t('projects.createNew')}
      </DialogTrigger>
      <DialogPopup>
        <DialogHeader>
          <DialogTitle>{t('projects.createNew')}</DialogTitle>
        </DialogHeader>
        <Form onCreated={() => setOpen(false)} />
      </DialogPopup>
    </Dialog>
  )
}

function Form({ onCreated }: { onCreated(): void }) {
  const { t } = useTranslation()
  const texts = useHomeTexts()
  const app = AppMachineContext.useActorRef()
  const [name, setName] = useState('')
  const [pickedFolder, setPickedFolder] = useState<string>()
  const documents = useQuery({ queryKey: ['documents'], queryFn: invokeAppGetDocumentsPath })
  // A folder the user has picked goes before the documents folder. Until one of them is known this
  // is empty, which keeps the create button disabled.
  const folder = pickedFolder ?? documents.data ?? ''
  const create = useMutation({
    // Trimmed only here, so that the mutation's variables keep the name as typed. They are
    // compared with the field below: after " Demo " the request asks for "Demo", yet the field
    // still counts as tried.
    mutationFn: (wish: { name: string; folder: string }) =>
      invokeCreateProject(wish.name.trim(), wish.folder),
    onSuccess: () => {
      setName('') // the dialog can be opened again while it still fades out
      app.send({ type: 'REFRESH_PROJECTS' })
      onCreated()
    },
  })
  // What was said of another name or folder doesn't hold for these.
  const isTried = create.variables?.name === name && create.variables.folder === folder
  // After "Demo" was refused, typing "Demo2" hides the message, and going back to "Demo" in the
  // same folder shows it again without a new request.
  const failure = isTried ? create.error : null
  // Set only when the input itself was refused. It also marks the name field as invalid, even
  // where the reason is a folder that exists.
  const refusal = isFailure(failure, 'InvalidInputError') ? failure.reason : undefined
  // Typed as a full record, so a new reason in `NameRefusal` doesn't compile until it has a text
  // here.
  const refusalTexts: Record<NameRefusal, string> = {
    empty: t('projects.nameEmpty'),
    invalid: t('projects.invalidName'),
    tooLong: texts.nameTooLong, // the disk counts bytes, so no number of letters is right
    duplicate: t('projects.duplicateName'),
    folderExists: texts.folderExists,
  }
  // Called only while there is a failure. A silent drive and a refused input have texts of their
  // own; whatever else went wrong gets the general one.
  const failureText = () => {
    if (isFailure(failure, 'SilentFolderError')) return texts.driveSilent
    return refusal ? refusalTexts[refusal] : texts.notCreated
  }
  // The system's dialog starts in the folder shown at present.
  const pickFolder = async () => {
    const title = t('projects.chooseParentPath')
    const picked = await invokeDialogOpen({ title, directory: true, defaultPath: folder })
    // Any result but a single path, as when nothing was chosen, leaves the folder as it was.
    if (typeof picked === 'string') setPickedFolder(picked)
  }
  const submit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // Nothing is checked here: the disabled submit button is what holds back a blank name or a
    // missing folder.
    create.mutate({ name, folder })
  }
  return (
    <>
      <DialogPanel render={<form id="create-project" onSubmit={submit} />} className="grid gap-4">
        <div className="grid gap-2">
          <Label htmlFor="project-name">{t('projects.projectName')}</Label>
          <Input
            id="project-name"
            value={name}
            aria-invalid={refusal !== undefined}
            onChange={(event) => setName(event.target.value)}
          />
        </div>
        <div className="grid gap-2">
          <span className="font-medium text-sm">{t('projects.parentPath')}</span>
          <div className="flex items-center gap-2">
            <span className="min-w-0 grow truncate text-muted-foreground text-sm" title={folder}>
              {folder}
            </span>
            <Button variant="outline" onClick={pickFolder}>
              {t('projects.changeParentPath')}
            </Button>
          </div>
        </div>
        {failure && (
          <Alert variant="error">
            <CircleAlert />
            <AlertDescription>{failureText()}</AlertDescription>
          </Alert>
        )}
      </DialogPanel>
      <DialogFooter>
        <DialogClose render={<Button variant="outline" />}>{t('projects.cancel')}</DialogClose>
        <Button
          type="submit"
          form="create-project"
          disabled={!name.trim() || !folder}
          loading={create.isPending}
        >
          {t('projects.create')}
        </Button>
      </DialogFooter>
    </>
  )
}
