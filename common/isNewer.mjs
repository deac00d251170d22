const order = new Intl.Collator('en', { numeric: true })

/**
 * Whether a version is newer than another. "1.0.0-beta" comes before "1.0.0": the tilde sorts after
 * the dash.
 * @param {string} version
 * @param {string} other
 */
export const isNewer = (version, other) => order.compare(`${version}~`, `${other}~`) > 0
