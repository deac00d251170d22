/*
 * Shows the state of the open document as indented JSON in a drawer, with a button that copies the
 * same text. The document and the player's time are read through hooks, and a digest of chosen
 * fields is built from them on each render. The counts above the text come from the same document,
 * so they agree with the lists in it.
 */
import { Braces, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CopyAction } from '../../../kit/controls/CopyButton'
import { IconAction } from '../../../kit/controls/IconAction'
import { useWork } from '../../../project/work'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { clipKind, type EditorDocument, libraryOf } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'

/**
 * To hundredths of a second: 1.23456 becomes 123.456, then 123, then 1.23.
 */
const rounded = (sec: number) => Math.round(sec * 100) / 100

/** What a developer asks for first when something looks wrong. */
function digestOf(document: EditorDocument, playheadSec: number): string {
  // Fields are picked by name, so one that is added to a track, clip or asset doesn't appear until
  // it is listed here too.
  const digest = {
    playheadSec,
    tracks: document.tracks.map(({ id, kind, name, hidden, locked, muted }) => ({
      id,
      kind,
      name,
      hidden,
      locked,
      muted,
    })),
    clips: document.clips.map((clip) => ({
      id: clip.id,
      trackId: clip.trackId,
      assetId: clip.assetId,
      kind: clipKind(document, clip),
      startSec: rounded(clip.startSec),
      durationSec: rounded(clip.durationSec),
    })),
    assets: libraryOf(document).map(({ id, name, kind, durationSec }) => ({
      id,
      name,
      kind,
      durationSec: rounded(durationSec),
    })),
  }
  // A field that is undefined is left out of the text altogether, while one that is null stays
  // visible as null.
  return JSON.stringify(digest, null, 2)
}

/** Lies over the panels at the left. */
export function DevDrawer({ onClose }: { onClose(): void }) {
  const { t } = useTranslation()
  const document = useEditorDocument((all) => all)
  // The playhead time is rounded on the way in, as digestOf rounds the times of clips and assets
  // but writes this one as it gets it.
  const digest = digestOf(document, usePlayerTime(useWork(editorWork).clock.ref, rounded))
  const { tracks, clips } = document
  return (
    <aside
      aria-label={t('videoEditor.rail.developer')}
      className="absolute inset-y-0 left-0 z-30 flex w-80 flex-col border-e bg-popover text-popover-foreground shadow-lg"
    >
      <header className="flex items-center gap-1 border-b py-1 ps-3 pe-1">
        <Braces className="size-4 text-muted-foreground" />
        <h2 className="grow ps-1 font-medium text-sm">{t('videoEditor.rail.developer')}</h2>
        <CopyAction text={digest} label={t('videoEditor.devDrawer.copy')} />
        <IconAction label={t('videoEditor.devDrawer.close')} onClick={onClose}>
          <X />
        </IconAction>
      </header>
      <p className="flex gap-3 border-b px-3 py-2 text-muted-foreground text-xs">
        <span>{t('videoEditor.devDrawer.tracks', { n: tracks.length })}</span>
        <span>{t('videoEditor.devDrawer.clips', { n: clips.length })}</span>
        <span>{t('videoEditor.devDrawer.assets', { n: libraryOf(document).length })}</span>
      </p>
      <pre className="min-h-0 grow select-text overflow-auto p-3 font-mono text-[11px]">
        {digest}
      </pre>
    </aside>
  )
}
