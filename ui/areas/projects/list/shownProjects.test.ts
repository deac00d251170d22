/*
 * Exercises the sorting, search and paging of `shownProjects` through a helper that fixes the page
 * size at 5 and the language at Vietnamese, and reduces the rows to their names.
 */
import { expect, test } from 'vitest'
import { type ListView, shownProjects } from './shownProjects'

const project = (name: string, createdAt: number, updatedAt = createdAt) => ({
  id: name,
  name,
  createdAt,
  updatedAt,
})
const VIEW: ListView = { sortField: 'updatedAt', sortDirection: 'desc', query: '', page: 0 }

const show = (projects: ReturnType<typeof project>[], view: Partial<ListView>) => {
  const { rows, ...numbers } = shownProjects(projects, { ...VIEW, ...view }, 5, 'vi')
  return { names: rows.map(({ name }) => name), ...numbers }
}

// By last update the three stand at 9, 8 and 3. By name, á goes before B, which plain character
// codes would reverse. A blank query filters nothing, but the space after 'khoác' counts, so that
// query finds nothing.
test.each<[Partial<ListView>, string[]]>([
  [{}, ['Đầm', 'áo khoác', 'Bikini']],
  [{ sortDirection: 'asc' }, ['Bikini', 'áo khoác', 'Đầm']],
  [{ sortField: 'createdAt' }, ['Bikini', 'áo khoác', 'Đầm']],
  [{ sortField: 'name', sortDirection: 'asc' }, ['áo khoác', 'Bikini', 'Đầm']],
  [{ query: 'KHOÁC' }, ['áo khoác']],
  [{ query: 'đầm'.normalize('NFD') }, ['Đầm']],
  [{ query: '  ' }, ['Đầm', 'áo khoác', 'Bikini']],
  [{ query: 'khoác ' }, []],
])('%j shows %j', (view, names) => {
  const projects = [project('Đầm', 1, 9), project('Bikini', 3), project('áo khoác', 2, 8)]
  expect(show(projects, view).names).toEqual(names)
})

test('twelve projects fill two pages and begin a third, which is also the last', () => {
  const twelve = Array.from({ length: 12 }, (_, index) => project(`p${index}`, index))
  // Newest first, page 1 skips p11 to p7.
  expect(show(twelve, { page: 1 })).toMatchObject({
    names: ['p6', 'p5', 'p4', 'p3', 'p2'],
    pageCount: 3,
  })
  // Page 7 is drawn back to 2, the last of ceil(12 / 5) = 3 pages counted from 0.
  expect(show(twelve, { page: 7 })).toMatchObject({ names: ['p1', 'p0'], page: 2 })
  expect(show([], { page: 7 })).toMatchObject({ names: [], page: 0, pageCount: 1, matchCount: 0 })
})
