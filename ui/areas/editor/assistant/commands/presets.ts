/*
 * Gives the entries of the preset and corner tables short names by cutting off the prefix that
 * their keys share. The same renaming is done twice, once on the keys as they run and once in the
 * types, so that a lookup by short name stays typed.
 */
import { PIP_CORNERS, type PipCorner } from '../../document/clipPlace'
import { COLOR_GRADE_PRESETS } from '../../presets/colorGrades'
import { TEXT_PRESETS } from '../../presets/texts'

type Named<Table, Prefix extends string> = {
  /**
   * A key without the prefix vanishes from the type, while the code below cuts every key by length
   * alone.
   */
  [Key in keyof Table as Key extends `${Prefix}${infer Name}`
    ? Uncapitalize<Name>
    : never]: Table[Key]
}

/** The tables name their entries as the texts do, and those begin with what they are. */
const named = <Table extends object, Prefix extends string>(prefix: Prefix, table: Table) =>
  Object.fromEntries(
    Object.entries(table).map(([key, entry]) => {
      const name = key.slice(prefix.length)
      // With the prefix 'preset', a key presetWarm would become warm.
      return [name.charAt(0).toLowerCase() + name.slice(1), entry]
    }),
  ) as Named<Table, Prefix>

export const NAMED_GRADES = named('preset', COLOR_GRADE_PRESETS)
export const NAMED_TEXTS = named('preset', TEXT_PRESETS)

export const namesOf = <Table extends object>(table: Table) =>
  Object.keys(table) as (keyof Table & string)[]

/**
 * Each corner is its own value here, so a short name leads back to the full one.
 */
export const NAMED_CORNERS = named(
  'pip',
  Object.fromEntries(namesOf(PIP_CORNERS).map((corner) => [corner, corner])) as {
    [Corner in PipCorner]: Corner
  },
)
