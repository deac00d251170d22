import { createAtom, useAtom } from '@xstate/store-react'
import { textOrNull } from '../../../../common/checks'
import { toSafeFileName } from '../../../../common/fileNames'
import { isWithin, TIKTOK_DOWNLOADS_DIR } from '../../../../common/projects'
import { invokeDialogOpen, joinHostPath } from '../../../client/ipcClient'
import { i18n } from '../../../i18n/i18n'
import { recall, remember } from '../../../kit/remember'

const KEY = 'quorvane:tiktok-download-save-dir'

/** Where the user wants the videos of all channels and projects; null while each has its own folder. */
const chosenDir = createAtom(recall(KEY, textOrNull) || null)

/** Where the videos of a channel go in this project, and the way to another folder. */
export function useSaveDir(projectDir: string, channel = '') {
  const chosen = useAtom(chosenDir)
  const own = joinHostPath(projectDir, TIKTOK_DOWNLOADS_DIR)
  const targetDir = chosen ?? joinHostPath(own, toSafeFileName(channel))
  return {
    targetDir,
    downloadsDir: chosen ?? own,
    async chooseSaveDir() {
      const title = i18n.t('tiktok.downloader.notice.saveTo')
      const dir = await invokeDialogOpen({ title, directory: true, defaultPath: targetDir })
      if (typeof dir !== 'string' || dir === '') return
      // The project's own folder is no place for the videos of other projects.
      const isOwn = isWithin(own, dir)
      remember(KEY, isOwn ? '' : dir)
      chosenDir.set(isOwn ? null : dir)
    },
  }
}
