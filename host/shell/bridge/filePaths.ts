import type { Peer } from '../../../common/peer'
import { droppedFiles } from './droppedFiles'
import { signed } from './key'

/** Where the host finds the files whose paths it is asked for. */
declare global {
  var filesToLocate: Map<number, File[]> | undefined
}

const paths = new WeakMap<File, string>()
let lastRequest = 0

/** Empty for a file that was neither dropped nor picked. */
export const pathOf = (file: File) => paths.get(file) ?? ''

/**
 * The path of a file is to be had only by asking, but the page wants it at once. So each drop and
 * each pick is held back until its paths are known, and only then shown to the page.
 */
export function holdFilesUntilLocated(host: Peer) {
  // A file that is dropped beside its place would be opened instead of the page.
  addEventListener('dragover', (event) => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'none'
  })
  addEventListener(
    'drop',
    (event) => {
      const { dataTransfer } = event
      if (!dataTransfer?.files.length) return
      // What was touched may be drawn anew meanwhile, and the view moved from under it.
      const places = event.composedPath()
      const isThere = (place: EventTarget) => place instanceof Node && place.isConnected
      hold(
        event,
        () => droppedFiles(dataTransfer),
        (files) => places.find(isThere)?.dispatchEvent(dropOf(event, files)),
      )
    },
    true,
  )
  addEventListener(
    'change',
    (event) => {
      const { files } = event.target as Partial<HTMLInputElement>
      if (!files?.length) return
      const resume = () => event.target?.dispatchEvent(new Event('change', { bubbles: true }))
      hold(event, async () => [...files], resume)
    },
    true,
  )

  async function hold(event: Event, read: () => Promise<File[]>, resume: (files: File[]) => void) {
    if (!event.isTrusted) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const files = await read()
    await locate(host, files).catch((error) =>
      console.error('[bridge] no paths for the files', error),
    )
    resume(files)
  }
}

async function locate(host: Peer, files: File[]) {
  const request = ++lastRequest
  globalThis.filesToLocate ??= new Map()
  globalThis.filesToLocate.set(request, files)
  const located = await (host.call('bridge:filePaths', request) as Promise<string[] | null>)
  globalThis.filesToLocate.delete(request)
  await Promise.all(
    files.map(async (file, index) => {
      const path = located?.[index] ?? (await copyToHost(file))
      if (path) paths.set(file, path)
    }),
  )
}

/** A browser that doesn't tell paths: the host keeps a copy of the file. */
async function copyToHost(file: File) {
  const address = signed(`/imports/${encodeURIComponent(file.name)}`)
  const response = await fetch(address, { method: 'POST', body: file })
  return response.ok ? response.text() : null
}

/** The original event's files are out of reach by now; the new one carries the same file objects. */
function dropOf(event: DragEvent, files: File[]) {
  const { clientX, clientY, ctrlKey, shiftKey, altKey, metaKey } = event
  const drop = new DragEvent('drop', {
    bubbles: true,
    cancelable: true,
    composed: true,
    clientX,
    clientY,
    ctrlKey,
    shiftKey,
    altKey,
    metaKey,
  })
  const items = files.map((file) => ({ kind: 'file', type: file.type, getAsFile: () => file }))
  const dataTransfer = { files, items, types: ['Files'], dropEffect: 'copy', getData: () => '' }
  Object.defineProperty(drop, 'dataTransfer', { value: dataTransfer })
  return drop
}
