import { toast } from 'sonner'
import { i18n } from '../i18n/i18n'
import { FileName } from './content/FileName'
import { baseName, extensionOf } from './format'

/** The files that a tool takes. */
export interface TakenFiles {
  /** In lower case, without the dot. */
  extensions: readonly string[]
  /** What the user is told that they are. */
  takes: 'video' | 'photo' | 'audio' | 'media' | 'recording'
}

interface AddedFile {
  name: string
  /** Empty where the file can't be reached. */
  path: string
}

const MOST_NAMES = 3
const READING_MS = 12_000
const TOAST = 'unusable-files'

/** The user has chosen others meanwhile. */
export const hideUnusable = () => void toast.dismiss(TOAST)

/** The paths of those files that a tool takes. The others are named to the user. */
export function usableFiles(files: AddedFile[], { extensions, takes }: TakenFiles): string[] {
  const isUsable = ({ path }: AddedFile) => path !== '' && extensions.includes(extensionOf(path))
  const others = files.filter((file) => !isUsable(file)).map(({ name }) => name)
  if (others.length > 0 || files.length === 0) tellUnusable(others, takes)
  return files.filter(isUsable).map(({ path }) => path)
}

/** The same for picked files: some dialogs let the user see and choose all there are. */
export const usablePaths = (paths: string[], taken: TakenFiles): string[] =>
  usableFiles(
    paths.map((path) => ({ name: baseName(path), path })),
    taken,
  )

function tellUnusable(names: string[], takes: TakenFiles['takes']) {
  const { t } = i18n
  const count = names.length
  const more = count - MOST_NAMES
  toast.error(count > 0 ? t('addedFiles.unusable', { count }) : t('addedFiles.none'), {
    id: TOAST,
    duration: READING_MS,
    description: (
      <>
        {names.slice(0, MOST_NAMES).map((name, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: files of several folders may have one name
          <FileName key={index}>{name}</FileName>
        ))}
        {more > 0 && <p>{t('addedFiles.more', { count: more })}</p>}
        <p className="mt-1">{t(`addedFiles.takes.${takes}`)}</p>
      </>
    ),
  })
}
