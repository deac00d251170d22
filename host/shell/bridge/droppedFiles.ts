/** More than anybody works with, and few enough when a whole disk is dropped by mistake. */
const MOST_FILES = 2000

const byName = new Intl.Collator(undefined, { numeric: true })

/**
 * What was dropped, with each folder as the files in it, in the order of their names. To be called
 * during the event: once it is over, the folders are out of reach.
 */
export async function droppedFiles({ files, items }: DataTransfer): Promise<File[]> {
  const given = [...files]
  const entries = [...items]
    .filter(({ kind }) => kind === 'file')
    .map((item) => item.webkitGetAsEntry())
  const found = given.map((file, index) => {
    const entry = entries[index]
    return isFolder(entry) ? filesIn(entry, MOST_FILES) : [file]
  })
  return (await Promise.all(found)).flat()
}

const isFolder = (entry?: FileSystemEntry | null): entry is FileSystemDirectoryEntry =>
  entry?.isDirectory === true

async function filesIn(folder: FileSystemDirectoryEntry, most: number): Promise<File[]> {
  const found: File[] = []
  for (const entry of await list(folder)) {
    if (found.length >= most) break
    if (isFolder(entry)) found.push(...(await filesIn(entry, most - found.length)))
    else found.push(...(await read(entry as FileSystemFileEntry)))
  }
  return found
}

/** What systems keep in folders without showing it. */
const HIDDEN = /^(\.|(thumbs\.db|desktop\.ini)$)/i

/** Nothing where the folder can't be read. */
async function list(folder: FileSystemDirectoryEntry) {
  const reader = folder.createReader()
  const nextPart = () =>
    new Promise<FileSystemEntry[]>((resolve) => reader.readEntries(resolve, () => resolve([])))
  const entries: FileSystemEntry[] = []
  for (let part = await nextPart(); part.length > 0; part = await nextPart()) entries.push(...part)
  return entries
    .filter(({ name }) => !HIDDEN.test(name))
    .sort((one, other) => byName.compare(one.name, other.name))
}

/** Nothing for a file that has gone meanwhile. */
const read = (entry: FileSystemFileEntry) =>
  new Promise<File[]>((resolve) =>
    entry.file(
      (file) => resolve([file]),
      () => resolve([]),
    ),
  )
