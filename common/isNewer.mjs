/**
 * Whether a version is newer than another; "1.0.0-beta" comes before "1.0.0".
 * @param {string} version
 * @param {string} other
 */
export const isNewer = (version, other) => sortKey(version) > sortKey(other)

/** Compares as text: the numbers have one length, and the tilde sorts after the dash. */
const sortKey = (/** @type {string} */ version) =>
  `${version}~`.replace(/\d+/g, (number) => number.padStart(9, '0'))
