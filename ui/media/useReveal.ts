import { toast } from 'sonner'
import { invokeShellReveal } from '../client/ipcClient'
import { useMediaTexts } from './mediaTexts'

/** Shows a file of the project in the file manager. */
export function useReveal() {
  const texts = useMediaTexts()
  return (path: string) =>
    invokeShellReveal(path).catch(() => void toast.error(texts.folderNotOpened))
}
