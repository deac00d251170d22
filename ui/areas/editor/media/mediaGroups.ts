/*
 * Filters the library's files by name and sorts them into groups for video, image and audio. A
 * group without a match is still returned, with empty items.
 */
import { AudioLines, Film, Image, type LucideIcon } from 'lucide-react'
import type { MediaKind } from '../../../../common/editor'
import type { EditorAsset } from '../document/editorDocument'

/** In this order. */
const MEDIA_GROUPS = [
  { kind: 'video', labelKey: 'videoEditor.media.groupVideo', icon: Film },
  { kind: 'image', labelKey: 'videoEditor.media.groupImage', icon: Image },
  { kind: 'audio', labelKey: 'videoEditor.media.groupAudio', icon: AudioLines },
] as const satisfies { kind: MediaKind; labelKey: string; icon: LucideIcon }[]

export type MediaAssetGroup = (typeof MEDIA_GROUPS)[number] & { items: EditorAsset[] }

/**
 * Normalizing makes an accented letter equal to the same letter typed with a separate combining
 * mark.
 */
const searchable = (text: string) => text.normalize().toLowerCase().trim()

/** Those whose names contain what the user looks for. */
export function groupMediaAssets(assets: EditorAsset[], query: string): MediaAssetGroup[] {
  // A query of spaces becomes '', which is part of every name, so all files are found.
  const wanted = searchable(query)
  const found = assets.filter(({ name }) => searchable(name).includes(wanted))
  return MEDIA_GROUPS.map((group) => ({
    ...group,
    items: found.filter(({ kind }) => kind === group.kind),
  }))
}
