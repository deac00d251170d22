import { invokeFsTrash, joinHostPath } from '../../../../client/ipcClient'
import { baseName } from '../../../../kit/format'
import { storedFile } from '../../../../project/storedFiles'
import type { Recording } from '../voiceJob'

/** In a project. */
export const SAMPLES_FOLDER = ['voices', 'samples']

/** Where the clip of a recording is that a project names. It is sent to the service, so no other file counts. */
export const storedClip = (projectDir: string, path: string): string | undefined =>
  storedFile(joinHostPath(projectDir, ...SAMPLES_FOLDER), path)

export function storedRecording(projectDir: string, recording?: Recording): Recording | undefined {
  const path = recording && storedClip(projectDir, recording.path)
  return path ? { ...recording, path } : undefined
}

const UUID = '[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}'
const OWN_NAME = new RegExp(`^${UUID}(\\.ref|\\.voice)?$`, 'i')

const nameOf = (path: string) => baseName(path).replace(/\.[^.]*$/, '')

/** What the user calls a recording; null where the application named it. */
export function givenName(path: string): string | null {
  const name = nameOf(path)
  return name === '' || OWN_NAME.test(name) ? null : name
}

/** Removes a clip that the application has cut; recordings of the user's stay. */
export async function trashOwnClip(path: string): Promise<void> {
  if (/\.(ref|voice)\.wav$/.test(path) && OWN_NAME.test(nameOf(path))) {
    await invokeFsTrash(path).catch(() => {}) // it may be gone already
  }
}
