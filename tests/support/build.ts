import { buildGalleryWhenChanged, buildWhatChanged } from '../../scripts/build.mjs'

/** The application is tested as it is built. */
export function setup() {
  buildWhatChanged()
  buildGalleryWhenChanged()
}
