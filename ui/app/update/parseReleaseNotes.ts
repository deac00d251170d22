/** The lines of release notes without their markers, and without those that only name a version. */
export const parseReleaseNotes = (notes: string | null): string[] =>
  (notes ?? '')
    .split('\n')
    .map((line) => line.replace(MARKER, '').trim())
    .filter((line) => line && !VERSION_LINE.test(line))

/** A number is one only before a space: "0.5 seconds faster" begins with no marker. */
const MARKER = /^\s*(?:[•*-]|#{1,6}|\d+[.)](?!\d))/

const VERSION_LINE = /^(?:phiên bản|version)(?!\p{L})/iu
