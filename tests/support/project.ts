import { randomUUID } from 'node:crypto'
import { join, parse } from 'node:path'
import type { NormalizeItem } from '../../common/videos'
import { startHostAlone } from './host'

/** As awkward as names may be. */
export const PROJECT_NAME = "Áo thun 'hè' 100%"

/** The host alone, with a project. */
export async function startWithProject() {
  const host = await startHostAlone()
  const request = { name: PROJECT_NAME, parentPath: host.folder }
  const { dir: projectDir = '' } = await host.invoke('create_project', request)

  /** The user's own file of this name, outside the project. */
  const source = (name: string) => join(host.folder, name)
  const isVoice = (name: string) => name.endsWith('.wav')
  /** What the project makes of it. */
  const normalized = (name: string) => {
    const [folder, extension] = isVoice(name) ? ['audio', 'wav'] : ['video', 'mp4']
    return join(projectDir, 'normalized', folder, `${parse(name).name}.${extension}`)
  }

  return {
    ...host,
    projectDir,
    source,
    normalized,
    normalize(names: string[]) {
      const items = names.map(
        (name): NormalizeItem => ({
          id: name,
          input_path: source(name),
          output_path: normalized(name),
          media_type: isVoice(name) ? 'audio' : 'video',
        }),
      )
      return host.invoke('normalize_batch', { batchId: randomUUID(), input: { items } })
    },
  }
}
