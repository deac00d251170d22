/*
 * Shows made videos in one table, with a heading row above each named group, and lets the user
 * preview, reveal or delete them. Deleting takes two steps: the bin button keeps the file in
 * `asked` and opens the confirmation, whose button passes the path to the function from
 * `useDeleteFile`. That puts the file in the trash and marks the lists under `outputsKey` as
 * stale. The table takes no row out by itself; a deleted file goes when the caller passes new
 * groups.
 */
import { useQueryClient } from '@tanstack/react-query'
import { Film, Folder, FolderOpen, Trash2 } from 'lucide-react'
import { Fragment, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import type { ProjectFile } from '../../../common/projects'
import { invokeFsTrash } from '../../client/ipcClient'
import { describeError, logError } from '../../client/logging'
import { FileName } from '../../kit/content/FileName'
import {
  Frame,
  Table,
  TableBody,
  TableCell,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableRow,
} from '../../kit/content/Table'
import { Badge } from '../../kit/controls/Badge'
import { Button } from '../../kit/controls/Button'
import { IconAction } from '../../kit/controls/IconAction'
import { formatMegabytes } from '../../kit/format'
import { Confirmation } from '../../kit/overlays/Confirmation'
import { MediaPreviewDialog } from '../../media/MediaPreviewDialog'
import { ThumbnailPlayButton } from '../../media/ThumbnailPlayButton'
import { useReveal } from '../../media/useReveal'
import { tellDeleted } from '../madeFiles'
import { outputsKey } from './workflowOutputs'

/**
 * The name is also the React key of the group, with an empty string for an unnamed one. So names
 * must differ within a table, and no more than one group may go without.
 */
export interface OutputGroup {
  /** Absent where the files stand by themselves. */
  name?: string
  files: ProjectFile[]
}

export interface OutputFilesTableProps {
  /** What the files are, such as "Clip". */
  label: string
  /**
   * Groups may have no files, and there may be no groups: `every` is true for an empty array too,
   * so the empty row shows in both cases.
   */
  groups: OutputGroup[]
  /** Said where there are none. */
  empty: { title: string; description: string }
  /** Asked before one is deleted. */
  question: { title: string; description: string }
}

/** Videos that a tool has made, each to be played, shown in its folder or deleted. */
export function OutputFilesTable({ label, groups, empty, question }: OutputFilesTableProps) {
  const { t } = useTranslation()
  const reveal = useReveal()
  const deleteFile = useDeleteFile()
  const [previewed, setPreviewed] = useState<ProjectFile | null>(null)
  // Isn't cleared when the dialog closes; `isAsking` alone opens and closes it. A closing dialog
  // thus still has the file's name to show.
  const [asked, setAsked] = useState<ProjectFile | null>(null)
  const [isAsking, setAsking] = useState(false)
  return (
    <Frame>
      <Table>
        <TableHeader>
          <TableRow>
            <TableHead>
              <span className="sr-only">{t('mediaPool.play')}</span>
            </TableHead>
            <TableHead className="w-full">{label}</TableHead>
            <TableHead>{t('output.colSize')}</TableHead>
            <TableHead className="text-end">{t('output.colActions')}</TableHead>
          </TableRow>
        </TableHeader>
        <TableBody>
          {groups.map(({ name, files }) => (
            <Fragment key={name ?? ''}>
              {name !== undefined && <GroupRow name={name} files={files} />}
              {files.map((file) => (
                <TableRow key={file.path}>
                  <TableCell>
                    <ThumbnailPlayButton path={file.path} onPlay={() => setPreviewed(file)} />
                  </TableCell>
                  <TableCell className="max-w-0">
                    <FileName>{file.name}</FileName>
                  </TableCell>
                  <TableCell className="tabular-nums">{formatMegabytes(file.size)}</TableCell>
                  <TableCell className="text-end">
                    <IconAction
                      label={t('output.reveal')}
                      name={file.name}
                      onClick={() => reveal(file.path)}
                    >
                      <FolderOpen />
                    </IconAction>
                    <IconAction
                      label={t('output.delete')}
                      name={file.name}
                      onClick={() => {
                        // React applies both updates in one render, so the dialog doesn't open
                        // with the name of the file that was asked about before.
                        setAsked(file)
                        setAsking(true)
                      }}
                    >
                      <Trash2 />
                    </IconAction>
                  </TableCell>
                </TableRow>
              ))}
            </Fragment>
          ))}
          {groups.every(({ files }) => files.length === 0) && (
            <TableEmptyRow colSpan={4} icon={<Film />} {...empty} />
          )}
        </TableBody>
      </Table>
      <MediaPreviewDialog
        file={previewed}
        files={groups.flatMap(({ files }) => files)}
        onClose={() => setPreviewed(null)}
      />
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        {...question}
        subject={asked?.name}
        cancel={t('import.cancel')}
      >
        <Button
          variant="destructive"
          onClick={() => {
            // Closes at once, without waiting for the file to be moved. If that fails, the user
            // learns of it from a toast.
            setAsking(false)
            // Null just until a bin button is first pressed, so by the time the dialog is open
            // there is a file.
            if (asked) deleteFile(asked.path)
          }}
        >
          {t('output.delete')}
        </Button>
      </Confirmation>
    </Frame>
  )
}

/**
 * The badge counts the files it is given. Where the caller groups one page at a time, as
 * `OutputList` does, that is the number on this page and not in the whole group.
 */
const GroupRow = ({ name, files }: Required<OutputGroup>) => (
  <TableRow>
    <TableCell colSpan={4} className="bg-muted!">
      <span className="flex items-center gap-2 font-medium">
        <Folder aria-hidden className="size-4 shrink-0 text-muted-foreground" />
        <FileName>{name}</FileName>
        <Badge variant="outline" className="tabular-nums">
          {files.length}
        </Badge>
      </span>
    </TableCell>
  </TableRow>
)

/** Puts a file in the trash, and has the lists of all tools know. */
function useDeleteFile() {
  const { t } = useTranslation()
  const queryClient = useQueryClient()
  // A failed move is caught in here, which is why the button's handler can drop the promise.
  return async (path: string) => {
    try {
      await invokeFsTrash(path)
      // Comes after the await, so that a failed move skips it and nobody is told of a deletion
      // that didn't happen.
      tellDeleted([path])
    } catch (error) {
      // The path and the cause go to the log, while the user gets a general message.
      logError(`[outputs] delete failed (${path}): ${describeError(error)}`)
      toast.error(t('output.notDeleted'))
    }
    // Runs after a failure too, since the file may have gone by other means and the list should
    // then show that. The key is just the first part of the one in `useWorkflowOutputs`; React
    // Query matches by prefix, so this reaches the lists of every project directory.
    queryClient.invalidateQueries({ queryKey: [outputsKey] })
  }
}
