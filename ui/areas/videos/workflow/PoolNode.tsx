import type { Node, NodeProps } from '@xyflow/react'
import { ChevronDown, Film, HardDriveDownload, Mic, Plus, Trash2 } from 'lucide-react'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import type { PoolItem, PoolKey } from '../../../../common/videos'
import { FileDropZone } from '../../../kit/canvas/FileDropZone'
import { ColoredSourceHandle } from '../../../kit/canvas/handles'
import { CANVAS_LIST } from '../../../kit/canvas/markers'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../../../kit/overlays/Menu'
import { MediaPreviewDialog } from '../../../media/MediaPreviewDialog'
import {
  DRIVE_MIME_TYPES,
  MEDIA_EXTENSIONS,
  pickMediaFiles,
  playedFile,
} from '../../../media/mediaFiles'
import { saveInBackground } from '../../../project/backgroundSaves'
import { GeneratedVideoPicker } from '../../../project/outputs/GeneratedVideoPicker'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { type DriveImport, useDriveImport } from '../../drive/useDriveImport'
import { VoicePickerDialog } from '../../voice/VoicePickerDialog'
import { addToPool, addToPoolOf } from '../addToPool'
import { PoolItemRow } from '../PoolItemRow'
import { isVideoPoolKey } from '../pools'
import { PoolEmptyState } from './PoolEmptyState'
import { useMediaPool, useVideoWorkflow } from './videoWorkflow'
import { useVideoWorkflowTexts } from './videoWorkflowTexts'

const EDITED_VIDEOS = ['edited'] as const

export type PoolNodeType = Node<{ poolKey: PoolKey; color: string }>

/** The clips for one section of the videos, or its voice-overs. */
export function PoolNode({ data: { poolKey, color } }: NodeProps<PoolNodeType>) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { dir, mediaPoolRef } = useVideoWorkflow()
  const items = useMediaPool(({ pools }) => pools[poolKey])
  const [previewed, setPreviewed] = useState<PoolItem | null>(null)
  const type = isVideoPoolKey(poolKey) ? 'video' : 'audio'

  const add = (paths: string[]) => addToPool(mediaPoolRef, poolKey, paths)
  const driveImport = useDriveImport(DRIVE_MIME_TYPES[type], (paths) =>
    saveInBackground({
      projectDir: dir,
      name: `${poolKey} ${paths}`,
      text: JSON.stringify(paths),
      store: (latestDir, latest) => addToPoolOf(latestDir, poolKey, JSON.parse(latest)),
    }),
  )
  const remove = useCallback(
    (id: string) => {
      focusNeighbour(poolKey)
      mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key: poolKey, ids: [id] })
    },
    [mediaPoolRef, poolKey],
  )

  return (
    <NodeFrame
      color={color}
      label={`${t(`workflow.tabs.${poolKey}`)} (${items.length})`}
      className="w-[312px]"
      actions={<AddMenu poolKey={poolKey} onAdd={add} driveImport={driveImport} />}
    >
      <FileDropZone
        extensions={MEDIA_EXTENSIONS[type]}
        onFiles={add}
        onNothingUsable={() => toast.error(texts.nothingUsable[type])}
      >
        <NodeCard className="h-[288px] overflow-hidden">
          {items.length === 0 ? (
            <PoolEmptyState
              poolKey={poolKey}
              onPress={async () => add(await pickMediaFiles(type))}
            />
          ) : (
            <ul className={`grid grid-cols-1 gap-0.5 p-2 ${CANVAS_LIST}`}>
              {items.map((item) => (
                <PoolItemRow
                  key={item.id}
                  item={item}
                  type={type}
                  onRemove={remove}
                  onPreview={setPreviewed}
                />
              ))}
            </ul>
          )}
        </NodeCard>
      </FileDropZone>
      <DriveImportLine {...driveImport} className="absolute inset-x-1 top-full mt-2 text-sm" />
      <ColoredSourceHandle position="right" stroke={color} />
      <MediaPreviewDialog
        file={previewed && playedFile(previewed)}
        onClose={() => setPreviewed(null)}
      />
    </NodeFrame>
  )
}

/** Lets the keyboard go on beside the row that it is about to remove. */
function focusNeighbour(poolKey: PoolKey) {
  const row = document.activeElement?.closest('li')
  const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
  if (neighbour) neighbour.querySelector<HTMLElement>('button:last-child')?.focus()
  else focusNode(poolKey)
}

interface ClearConfirmationProps {
  poolKey: PoolKey
  open: boolean
  onOpenChange(open: boolean): void
}

function ClearConfirmation({ poolKey, open, onOpenChange }: ClearConfirmationProps) {
  const { t } = useTranslation()
  const { mediaPoolRef } = useVideoWorkflow()
  const count = useMediaPool(({ pools }) => pools[poolKey].length)
  const isVideo = isVideoPoolKey(poolKey)

  function clear() {
    onOpenChange(false)
    const ids = mediaPoolRef.getSnapshot().context.pools[poolKey].map(({ id }) => id)
    mediaPoolRef.send({ type: 'REMOVE_FROM_POOL', key: poolKey, ids })
    setTimeout(() => focusNode(poolKey)) // once the dialog has gone
  }

  return (
    <Confirmation
      open={open}
      onOpenChange={onOpenChange}
      title={t(isVideo ? 'workflow.clearTitleVideo' : 'workflow.clearTitleAudio')}
      description={t('workflow.clearDesc', { count })}
      cancel={t('workflow.clearCancel')}
    >
      <Button variant="destructive" onClick={clear}>
        {t('workflow.clearConfirm')}
      </Button>
    </Confirmation>
  )
}

interface AddMenuProps {
  poolKey: PoolKey
  onAdd(paths: string[]): void
  driveImport: DriveImport
}

/** Adds files of this computer, or from one of the other places, and removes all of them. */
function AddMenu({ poolKey, onAdd, driveImport }: AddMenuProps) {
  const { t } = useTranslation()
  const texts = useVideoWorkflowTexts()
  const { dir } = useVideoWorkflow()
  const items = useMediaPool(({ pools }) => pools[poolKey])
  const [isPicking, setPicking] = useState(false)
  const [isClearing, setClearing] = useState(false)
  const isVideo = isVideoPoolKey(poolKey)
  const picker = { open: isPicking, onOpenChange: setPicking }
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        className="rounded-e-none sm:h-7"
        onClick={async () => onAdd(await pickMediaFiles(isVideo ? 'video' : 'audio'))}
      >
        <Plus />
        {t(isVideo ? 'workflow.addVideo' : 'workflow.addAudio')}
      </Button>
      <Menu>
        <MenuTrigger
          render={
            <Button
              variant="outline"
              size="icon-sm"
              className="-ms-[7px] rounded-s-none sm:size-7"
              aria-label={texts.more}
              title={texts.more}
            />
          }
        >
          {driveImport.progress ? <Spinner /> : <ChevronDown />}
        </MenuTrigger>
        <MenuPopup align="end" className="min-w-56">
          <MenuItem disabled={driveImport.progress !== null} onClick={driveImport.start}>
            <HardDriveDownload />
            {t('workflow.addFromDrive')}
          </MenuItem>
          <MenuItem onClick={() => setPicking(true)}>
            {isVideo ? <Film /> : <Mic />}
            {t(isVideo ? 'workflowOutputs.menu' : 'workflow.addFromVoice')}
          </MenuItem>
          {items.length > 0 && (
            <MenuItem variant="destructive" onClick={() => setClearing(true)}>
              <Trash2 />
              {t('mediaPool.clearAll')}
            </MenuItem>
          )}
        </MenuPopup>
      </Menu>
      <ClearConfirmation poolKey={poolKey} open={isClearing} onOpenChange={setClearing} />
      {isVideo ? (
        <GeneratedVideoPicker
          projectDir={dir}
          sources={EDITED_VIDEOS}
          addedPaths={items.map(({ originalPath }) => originalPath)}
          onAdd={(path) => onAdd([path])}
          {...picker}
        />
      ) : (
        <VoicePickerDialog onAdd={onAdd} {...picker} />
      )}
    </>
  )
}
