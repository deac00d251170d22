import { AddMediaMenu, type AddMediaMenuProps } from '../../media/AddMediaMenu'
import { useOpenProject } from '../activeProject'
import { GeneratedVideoPicker } from './GeneratedVideoPicker'
import type { GeneratedVideosProps } from './GeneratedVideos'

interface AddVideosMenuProps
  extends Omit<AddMediaMenuProps, 'type' | 'step' | 'count' | 'picker'>,
    Pick<GeneratedVideosProps, 'noteOf'> {
  step?: string
  paths: string[]
  /** The other workflows whose videos it offers. */
  sources: NonNullable<GeneratedVideosProps['sources']>
  /** For videos of other workflows, where these are added otherwise. */
  onPick?(paths: string[]): void
}

/** Adds videos of this computer, of Google Drive and of other workflows to a step, and removes all of them. */
export function AddVideosMenu(props: AddVideosMenuProps) {
  const { step = 'videos', paths, sources, noteOf, onPick = props.onAdd, ...menu } = props
  const { dir } = useOpenProject()
  return (
    <AddMediaMenu
      {...menu}
      type="video"
      step={step}
      count={paths.length}
      picker={(state) => (
        <GeneratedVideoPicker
          projectDir={dir}
          sources={sources}
          addedPaths={paths}
          noteOf={noteOf}
          onAdd={onPick}
          {...state}
        />
      )}
    />
  )
}
