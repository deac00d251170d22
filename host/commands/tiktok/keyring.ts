import { existsSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'

const noteIn = (folder: string) => join(folder, 'without-keyring')

/**
 * Where the system has no keyring, a browser asks for the password of a new one at each start. It can read its
 * cookies only in the way in which it wrote them, so each folder notes for good that it does without.
 */
export const doWithoutKeyring = (folder: string) => writeFile(noteIn(folder), '')

/** Tells the browser of this folder where to look for the key of its cookies. */
export const keyringArgs = (folder: string) =>
  existsSync(noteIn(folder)) ? ['--password-store=basic'] : []
