/*
 * Shows the fields of the clip that useChosenClip gives, or a hint when there is none. The kind of
 * the clip goes to inspectorTools, which gives the tools in order, and SECTIONS gives the
 * component of each. A section gets nothing but the clip, so it has to write its edits by itself.
 * The count in the header and the two buttons at the bottom concern the whole selection, not just
 * the clip shown.
 */
import { useLayoutEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { FileFault } from '../../../media/FileFault'
import { useWork } from '../../../project/work'
import { formatClockTime } from '../../../timeline/times'
import { findAsset, isUsable } from '../document/editorDocument'
import { useClipName } from '../document/useClipName'
import { FindFileButton } from '../media/FindFileButton'
import { COMMANDS, type EditorCommand } from '../timeline/commands'
import { useIsPossible } from '../timeline/useIsPossible'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { inspectorTools } from './inspectorTools'
import { SECTIONS } from './sections'
import { ToolFocusFrame } from './ToolFocusFrame'
import { type ChosenClip, useChosenClip } from './useChosenClip'

/** All that can be changed of the clip that was selected last. */
export function InspectorPanel() {
  const { t } = useTranslation()
  const chosen = useChosenClip()
  // Without any clips there is nothing to select, so the hint is left to screen readers. It
  // becomes visible once the document has a clip.
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  return (
    <section
      aria-label={t('videoEditor.inspector.selected')}
      className="flex min-h-0 grow flex-col"
    >
      {chosen ? (
        <ClipFields {...chosen} />
      ) : (
        <div
          className={isEmpty ? 'sr-only' : 'm-auto grid gap-1 text-balance p-4 text-center text-sm'}
        >
          <p className="font-medium">{t('videoEditor.inspector.emptyTitle')}</p>
          <p className="text-muted-foreground">{t('videoEditor.inspector.emptyHint')}</p>
        </div>
      )}
    </section>
  )
}

/**
 * Rendered without a key, so choosing another clip reuses it. Sections that both clips have stay
 * mounted with their state, and state that belongs to one clip must therefore carry its id, as in
 * ChromaSection.
 */
function ClipFields({ clip, kind }: ChosenClip) {
  const fields = useRef<HTMLDivElement>(null)
  const { id } = clip
  // A layout effect runs before the browser paints, so the new clip is not seen for a moment at
  // the old scroll position.
  useLayoutEffect(() => {
    // "Duplicate" leads to another clip, and stays under the pointer.
    const isPressedHere = fields.current?.contains(document.activeElement)
    // Focus inside the fields means that the change came from a control in here, and the scroll
    // position stays. Otherwise the new clip is shown from its top.
    if (id && !isPressedHere) fields.current?.scrollTo(0, 0)
  }, [id])
  return (
    <div ref={fields} className="min-h-0 grow overflow-y-auto">
      <ClipHeader clip={clip} kind={kind} />
      {inspectorTools(kind).map((tool) => {
        const Section = SECTIONS[tool]
        return (
          <ToolFocusFrame key={tool} tool={tool}>
            <Section clip={clip} />
          </ToolFocusFrame>
        )
      })}
      <div className="grid grid-cols-2 gap-2 border-t p-3">
        <CommandButton command={COMMANDS.duplicate} variant="outline" />
        <CommandButton command={COMMANDS.delete} variant="destructive-outline" />
      </div>
    </div>
  )
}

function ClipHeader({ clip, kind }: ChosenClip) {
  const { t } = useTranslation()
  // There may be no asset, which is why its fields are read with care below and the file part of
  // the header is left out then.
  const asset = useEditorDocument((document) => findAsset(document, clip.assetId))
  const name = useClipName(clip, asset)
  const num = useEditorDocument(({ selectedClipIds }) => selectedClipIds.length)
  // All entries are built each time but only that of the clip's kind is shown, so the sizes may be
  // undefined for a text without harm. A picture 1920 wide and 1080 high reads as 1920×1080.
  const what = {
    text: t('videoEditor.textPanel.badge'),
    shape: t('videoEditor.graphicsPanel.badge'),
    video: `${asset?.width}×${asset?.height}`,
    image: `${asset?.width}×${asset?.height}`,
    audio: t('videoEditor.media.groupAudio'),
  }
  // An asset that cannot be used adds a button to find its file. The fault is explained only if
  // the asset has one.
  return (
    <header className="px-3 text-muted-foreground text-xs">
      <div className="flex h-11 items-center justify-between gap-4">
        <h2 className="truncate font-medium text-foreground text-sm" title={name}>
          {name}
        </h2>
        <p className="shrink-0 tabular-nums">
          {formatClockTime(clip.durationSec)} · {what[kind]}
        </p>
      </div>
      {asset && !isUsable(asset) && (
        <div className="grid justify-items-start gap-1.5 pb-3">
          {asset.fault && <FileFault fault={asset.fault} name={asset.name} />}
          <FindFileButton asset={asset} />
        </div>
      )}
      {num > 1 && (
        <p className="pb-3 text-primary">{t('videoEditor.inspector.multiSelected', { num })}</p>
      )}
    </header>
  )
}

interface CommandButtonProps {
  command: EditorCommand
  variant: 'outline' | 'destructive-outline'
}

/** For all clips that are selected. */
function CommandButton({ command, variant }: CommandButtonProps) {
  const { t } = useTranslation()
  const work = useWork(editorWork)
  // The hook stands inside the JSX but runs on every render, so the order of hooks stays the same.
  // The command gets the whole work and finds what it applies to from there.
  return (
    <Button variant={variant} disabled={!useIsPossible(command)} onClick={() => command.run(work)}>
      <command.icon />
      {t(command.labelKey)}
    </Button>
  )
}
