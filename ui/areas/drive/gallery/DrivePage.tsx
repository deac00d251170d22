/*
 * Lays out the Google Drive screen in a gallery, one scene for each state worth seeing. Before a
 * scene is shown, `prepare` puts its account, records and uploads into the fake service and the
 * real upload queue, which the scenes share. States that pass quickly, such as waiting for
 * consent, are drawn as single parts with a fixed connection instead. The import scene runs
 * against a fake download that reports its progress.
 */
import { type ReactNode, useState } from 'react'
import { answerNext, answers, sendHostEvent, serviceState } from '../../../gallery/fakeHost'
import { Sample, Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { LONG_NAME } from '../../../gallery/sampleData'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { SectionPair } from '../../../kit/content/Section'
import { DRIVE_MIME_TYPES } from '../../../media/mediaFiles'
import { DriveImportButton } from '../DriveImportButton'
import { ConnectDrive } from '../screen/ConnectDrive'
import { DriveAccount } from '../screen/DriveAccount'
import { GoogleDriveScreen } from '../screen/GoogleDriveScreen'
import { useDriveImport } from '../useDriveImport'
import { setDriveAutoBackup, setDriveLastError } from '../work/autoBackup'
import {
  clearUploads,
  enqueueDriveUploads,
  markDone,
  markFailed,
  markUploading,
} from '../work/uploadQueue'
import type { DriveConnection } from '../work/useDriveConnection'

const connected = { email: 'lan@example.com', needsReconnect: false }
const needsReconnect = { ...connected, needsReconnect: true }

/** So many files on each of the last days; only the latest one failed. */
const uploaded = (days: number, perDay: number, name = 'Váy hoa') =>
  Array.from({ length: days * perDay }, (_, index) => ({
    id: String(index),
    file_name: `${name} ${index + 1}.mp4`,
    size_bytes: 12_950_000 + index * 1_111_111,
    status: index === 0 ? 'failed' : 'uploaded',
    error: index === 0 ? 'The drive does not answer. Check that it is connected.' : null,
    created_at: Date.now() - Math.floor(index / perDay) * 86_400_000 - (index % perDay) * 1000,
    source_key: '',
    drive_file_id: null,
  }))

/**
 * What a scene leaves out gets its default in `prepare`. An account that is left out means a
 * connected one, while null means none.
 */
interface Scene {
  account?: typeof serviceState.driveAccount
  items?: typeof serviceState.driveItems
  uploads?: string[]
  isServiceDown?: boolean
  /** Instead of the whole screen. */
  part?: ReactNode
}

/**
 * The order counts: `prepare` makes the first path fail, finishes the second and starts the third,
 * and the others stay waiting.
 */
const videos = (count: number, name: string) =>
  Array.from({ length: count }, (_, index) => `/videos/${name} ${index + 1}.mp4`)

/**
 * The base for scenes that show a connection at rest or busy; each overrides the one field it is
 * about. Its buttons do nothing, so the state stays as drawn.
 */
const idle: DriveConnection = {
  underWay: null,
  problem: null,
  connect: () => {},
  disconnect: () => {},
}

/**
 * `uploaded(3, 4)` makes 12 records over three days. Index 5, for one, falls on the day before, as
 * 5 / 4 rounds down to 1, and one second earlier within it.
 */
const SCENES: Record<string, Scene> = {
  Uploading: { items: uploaded(3, 4), uploads: videos(5, 'Váy hoa') },
  'Not connected': { account: null },
  'Disconnected elsewhere': { account: null, uploads: videos(1, 'Váy hoa') },
  Empty: {},
  'Needs a reconnect': { account: needsReconnect, items: uploaded(2, 3) },
  'Service out of reach': { isServiceDown: true },
  'Long names, 50 rows': {
    account: { ...connected, email: `${'anh.duong.'.repeat(8)}@example.com` },
    items: uploaded(2, 50, LONG_NAME),
    uploads: videos(50, LONG_NAME),
  },
  'Waiting for consent': {
    account: null,
    part: <ConnectDrive connection={{ ...idle, underWay: 'connect' }} />,
  },
  Refused: {
    account: null,
    part: <ConnectDrive connection={{ ...idle, problem: 'settings.driveDenied' }} />,
  },
  Reconnecting: {
    part: (
      <SectionPair>
        <DriveAccount drive={needsReconnect} connection={{ ...idle, underWay: 'connect' }} />
        <span />
      </SectionPair>
    ),
  },
  Disconnecting: {
    part: <DriveAccount drive={connected} connection={{ ...idle, underWay: 'disconnect' }} />,
  },
  Import: { part: <Import /> },
}

/**
 * Defaults apply to `undefined` only, so an account of null gets through and shows the screen
 * without a connection.
 */
function prepare({ account = connected, items = [], uploads = [], isServiceDown }: Scene) {
  serviceState.driveAccount = account
  serviceState.driveItems = items
  for (const part of isServiceDown ? ['status', 'items'] : []) {
    // The rejection is created when the request comes, not here, so it can't turn up as unhandled
    // before anyone asks.
    answerNext(`/server/drive/${part}`, () => Promise.reject(new Error('offline')))
  }

  // The queue outlives a scene, so it is emptied before the next one fills it.
  clearUploads()
  // A scene without an account but with uploads counts as switched on too, as when the Drive was
  // disconnected elsewhere while files still waited.
  setDriveAutoBackup(account !== null || uploads.length > 0)
  enqueueDriveUploads(uploads)
  // Missing entries are undefined, and the checks below skip them. One upload gives just a failed
  // row; five give one failed, one finished, one uploading and two waiting.
  const [failed, done, uploading] = uploads
  if (done) markDone(done)
  if (failed) {
    // Without an account the failure is about the missing connection; with one it is about full
    // storage. The same problem goes on the row and into the last error, so the two agree.
    const problem = account ? 'settings.driveStorageFull' : 'settings.driveConnect'
    markFailed(failed, problem)
    setDriveLastError(problem)
  }
  if (uploading) {
    markUploading(uploading)
    // Sent after the row has been marked as uploading, with 7 of 12 million bytes, so the scene
    // shows a file partway through.
    sendHostEvent('drive:upload-progress', { filePath: uploading, uploaded: 7e6, total: 12e6 })
  }
}

/** Takes two seconds. */
answers['drive:download_file'] = async ({ fileId, fileName }) => {
  // Eleven rounds, from 0 to 40 million in steps of 4 million. The upper bound is included, so the
  // last event reports the full size before the path is returned.
  for (let received = 0; received <= 40e6; received += 4e6) {
    sendHostEvent('drive:download-progress', { fileId, received, total: 40e6 })
    await new Promise((resolve) => setTimeout(resolve, 200))
  }
  return `/import/${fileName}`
}

/**
 * `SCENES` uses this above its declaration, which works because function declarations are hoisted.
 * The setter is passed as it is, so what an import delivers replaces the earlier list rather than
 * adding to it.
 */
function Import() {
  const [added, setAdded] = useState<string[]>([])
  return (
    <Sample title="DriveImportButton">
      <div className="w-72">
        <DriveImportButton driveImport={useDriveImport(DRIVE_MIME_TYPES.video, setAdded)} />
      </div>
      <output>{added.join(' ')}</output>
    </Sample>
  )
}

/** The user's Drive in all its states, with a service that keeps nothing. */
export const DrivePage = () => (
  <Scenes scenes={SCENES} prepare={prepare}>
    {({ part }) => (
      <SampleScreen
        path="/google-drive"
        screen={
          part
            ? () => (
                <HeaderContent title="Google Drive" narrow>
                  {part}
                </HeaderContent>
              )
            : GoogleDriveScreen
        }
      />
    )}
  </Scenes>
)
