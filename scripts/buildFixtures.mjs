import { buildFixturesWhenChanged } from './build.mjs'

/** Before the quick tests. */
export const setup = buildFixturesWhenChanged
