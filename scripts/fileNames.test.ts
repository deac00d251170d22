import { readdirSync } from 'node:fs'
import { join, parse } from 'node:path'
import { expect, test } from 'vitest'

test('no two modules of a folder have names that differ only in case', () => {
  const rooms = ['common', 'host', 'scripts', 'service', 'tests', 'ui']
  const modules = rooms.flatMap((room) =>
    readdirSync(join(import.meta.dirname, '..', room), { recursive: true, encoding: 'utf8' }).map(
      (path) => join(room, parse(path).dir, parse(path).name),
    ),
  )
  const names = new Map<string, string>()
  const clashes = modules.filter((name) => {
    const other = names.get(name.toLowerCase()) ?? name
    names.set(name.toLowerCase(), name)
    return other !== name
  })
  // Where the system takes both for the same file, an import would find the wrong one.
  expect(clashes).toEqual([])
})
