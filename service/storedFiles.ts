export type Bytes = AsyncIterable<Uint8Array>

/** Files by their id. They may be as large as the disk. */
export interface StoredFiles {
  /** How many bytes are there; 0 when there is no such file. */
  size(id: string): Promise<number>
  /** Adds the bytes as they come, but only if the file ends at `from`. */
  append(id: string, from: number, bytes: Bytes): Promise<void>
  read(id: string): ReadableStream
  remove(id: string): Promise<void>
  /** Whether what is still to come of a file can be kept. */
  hasRoomFor(file: { id: string; size: number }): Promise<boolean>
}

/** For a service inside a page, which has no disk. */
export function filesInMemory(): StoredFiles {
  const files = new Map<string, Uint8Array[]>()
  const partsOf = (id: string) => files.get(id) ?? []
  const size = async (id: string) => partsOf(id).reduce((sum, { length }) => sum + length, 0)
  return {
    size,
    async append(id, from, bytes) {
      if ((await size(id)) !== from) return
      for await (const part of bytes) files.set(id, [...partsOf(id), part])
    },
    read: (id) => new Blob(partsOf(id) as BlobPart[]).stream(),
    async remove(id) {
      files.delete(id)
    },
    hasRoomFor: async () => true,
  }
}
