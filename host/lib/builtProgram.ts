import { join } from 'node:path'

/** A program beside the built host, which lies as many folders deep as this file. */
export const builtProgram = (name: string) =>
  join(import.meta.dirname, '../../dist/host', `${name}.js`)
