import type { SavedAsset } from '../../../../../common/editor'
import { isWithin, VOICES_DIR } from '../../../../../common/projects'
import { joinHostPath } from '../../../../client/ipcClient'

/** Whether a file is one of the project's own voices, of which is known that they speak. */
export const isVoiceOver = (
  projectDir: string,
  { kind, filePath }: Pick<SavedAsset, 'kind' | 'filePath'>,
): boolean =>
  kind === 'audio' && filePath !== null && isWithin(joinHostPath(projectDir, VOICES_DIR), filePath)
