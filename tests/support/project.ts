import { randomUUID } from 'node:crypto'
import { join, parse } from 'node:path'
import type { HostEvents } from '../../common/events'
import type { NormalizeItem } from '../../common/media'
import { invoke, startApplication } from './application'

/** The application with an open project, whose name is as awkward as names may be. */
export async function startWithProject() {
  const app = await startApplication()
  const request = { name: "Áo thun 'hè' 100%", parentPath: app.folder }
  const project = await invoke(app.page, 'create_project', request)
  const projectDir = project.dir as string

  /** The user's own file of this name, outside the project. */
  const source = (name: string) => join(app.folder, name)
  const isVoice = (name: string) => name.endsWith('.wav')
  /** What the project makes of it. */
  const normalized = (name: string) => {
    const [folder, extension] = isVoice(name) ? ['audio', 'wav'] : ['video', 'mp4']
    return join(projectDir, 'normalized', folder, `${parse(name).name}.${extension}`)
  }

  return {
    ...app,
    ...{ projectDir, source, normalized },
    normalize(names: string[]) {
      const items = names.map(
        (name): NormalizeItem => ({
          id: name,
          input_path: source(name),
          output_path: normalized(name),
          media_type: isVoice(name) ? 'audio' : 'video',
        }),
      )
      return invoke(app.page, 'normalize_batch', { batchId: randomUUID(), input: { items } })
    },
    /** Collects what the host sends from now on. */
    async collect<Event extends keyof HostEvents>(event: Event) {
      const events = await app.page.evaluateHandle((event) => {
        const events: unknown[] = []
        api.on(event, (payload) => events.push(payload))
        return events
      }, event)
      return () => events.jsonValue() as Promise<HostEvents[Event][]>
    },
  }
}
