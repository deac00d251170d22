/*
 * Puts what a voice says in place of its file name.
 */
import { shortenName } from '../../../../common/fileNames'
import { voiceWords } from '../../voice/voiceWords'
import type { EditorAsset } from '../document/editorDocument'

const LONGEST_NAME_BYTES = 100

/** The project's voices are called by what they say. */
export function withVoiceNames(files: EditorAsset[], projectId: string): EditorAsset[] {
  const words = voiceWords(projectId)
  return files.map((file) => {
    // 'Chào\ncả nhà' becomes 'Chào cả nhà'; without words, or with blank ones, the file stays as
    // it is.
    const said = words.get(file.name)?.replace(/\s+/g, ' ').trim()
    return said ? { ...file, name: shortenName(said, LONGEST_NAME_BYTES) } : file
  })
}
