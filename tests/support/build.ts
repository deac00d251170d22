/** The application is tested as it is built. */
export { buildWhatChanged as setup } from '../../scripts/build.mjs'
