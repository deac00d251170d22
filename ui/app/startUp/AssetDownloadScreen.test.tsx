/*
 * Renders the download screen from a prepared machine snapshot and compares its lines of text for
 * different states of progress.
 */
import { expect, test } from 'vitest'
import type { AssetProgress } from '../../../common/assets'
import { i18n } from '../../i18n/i18n'
import { appSnapshot } from '../../testing/appSnapshot'
import { render } from '../../testing/render'
import { AppMachineContext } from '../appMachine'
import { AssetDownloadScreen } from './AssetDownloadScreen'

await i18n.changeLanguage('en')

const MEGABYTE = 1_048_576
/**
 * The base of most rows: 1.5 of 3 MB gives 50%, and a count of 1 shows no "File" line.
 */
const half: AssetProgress = {
  phase: 'download',
  file: 'ffmpeg',
  index: 1,
  count: 1,
  received: 1.5 * MEGABYTE,
  total: 3 * MEGABYTE,
}

test.each<[string, AssetProgress | null, string[]]>([
  ['nothing heard yet', null, ['0%', 'Preparing...']],
  ['half a file', half, ['50%', 'Downloading 1.5 MB / 3.0 MB']],
  ['of unknown length', { ...half, total: 0 }, ['0%', 'Downloading 1.5 MB / ?']],
  ['more than announced', { ...half, total: MEGABYTE }, ['100%', 'Downloading 1.5 MB / 1.0 MB']],
  ['a check', { ...half, phase: 'verify' }, ['50%', 'Verifying downloaded file…']],
  [
    'the second of three',
    { ...half, index: 2, count: 3 },
    ['50%', 'Downloading 1.5 MB / 3.0 MB', 'File 2/3'],
  ],
])('tells how far the download is: %s', async (_name, assetProgress, lines) => {
  // Starts the machine directly in its downloading state, so no earlier step has to run.
  const snapshot = appSnapshot({ assetStatus: 'downloading', assetProgress }, 'downloadingAssets')
  const screen = await render(
    <AppMachineContext.Provider options={{ snapshot }}>
      <AssetDownloadScreen />
    </AppMachineContext.Provider>,
  )
  const texts = Array.from(screen.querySelectorAll('p'), ({ textContent }) => textContent)
  // The first paragraph is the same concern in no row, so the comparison begins with the second.
  expect(texts.slice(1)).toEqual(lines)
})
