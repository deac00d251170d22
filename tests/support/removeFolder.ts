import { rm } from 'node:fs/promises'

/** A browser that has lost its host, or is ending, writes to its folder for a moment longer. */
export const removeFolder = (folder: string) =>
  rm(folder, { recursive: true, force: true, maxRetries: 50 }) // each waits longer than the one before
