import { AudioLines, FileAudio, FileVideo, Film, type LucideIcon } from 'lucide-react'
import type { ExportFormat } from '../../../../common/editor'
import { shortenName, toSafeFileName } from '../../../../common/fileNames'
import { extensionOf } from '../../../kit/format'
import type { MadeFiles } from '../../../project/tools'

interface FormatEntry {
  format: ExportFormat
  icon: LucideIcon
  isAudioOnly?: boolean
}

/** In the order in which they are offered. */
export const EXPORT_FORMATS: readonly FormatEntry[] = [
  { format: 'mp4', icon: Film },
  { format: 'mov', icon: FileVideo },
  { format: 'mp3', icon: AudioLines, isAudioOnly: true },
  { format: 'wav', icon: FileAudio, isAudioOnly: true },
]

export const isAudioOnlyFormat = (format: string): boolean =>
  EXPORT_FORMATS.some((entry) => entry.format === format && entry.isAudioOnly)

/** For the tools that go on with an exported file. */
export const madeFilesOf = (path: string): MadeFiles =>
  isAudioOnlyFormat(extensionOf(path)) ? 'voice' : 'video'

const LONGEST_NAME_BYTES = 230

/** What a file is called at first, after the title of the video. */
export function exportFileStem(projectName: string): string {
  const name = projectName.trim().replace(/[\\/:*?"<>|]/g, '-')
  return name ? toSafeFileName(shortenName(name, LONGEST_NAME_BYTES)) : 'video'
}
