/*
 * Opens the update dialog in a state chosen by button. Each state names just the props that
 * differ, and they are spread over the dialog's resting values. Pressing update in the dialog
 * switches to the downloading state, and any installing state turns into a failed download after a
 * delay.
 */
import { useEffect, useState } from 'react'
import { UpdateDialog, type UpdateDialogProps } from '../app/update/UpdateDialog'
import { Button } from '../kit/controls/Button'
import { Sample, Samples } from './Sample'

type State = Partial<UpdateDialogProps>

/**
 * Long on purpose: twelve numbered lines are generated after the written ones.
 */
const manyNotes = `## 1.8.0
- Cắt video dài thành từng cảnh ngay trong ứng dụng
- Giọng đọc được lưu vào thư mục của dự án, và tự sao lưu lên Google Drive khi bật sao lưu
- Sửa lỗi video bị giật khi ghép các clip quay dọc và quay ngang với nhau
${Array.from({ length: 12 }, (_, index) => `- Sửa lỗi số ${index + 1}`).join('\n')}
Version 1.7.3`

const download = { received: 31e6, total: 74e6 }
const downloaded = { received: 74e6, total: 74e6 }

const STATES: Record<string, State> = {
  'Many notes': { notes: manyNotes },
  'No notes': {},
  'Download begins': { isInstalling: true },
  Downloading: { notes: manyNotes, isInstalling: true, download },
  'Length unknown': { isInstalling: true, download: { ...download, total: null } },
  Installing: { isInstalling: true, download: downloaded },
  'Download failed': { notes: manyNotes, error: true, download },
  'Installation failed': { error: true, download: downloaded },
}

const FAILS_AFTER_MS = 10_000

/** The dialog that offers an update. An installation fails here after a while, for nothing else closes it. */
export function UpdatePage() {
  // Replaced as a whole, never merged, so a prop of the previous state does not linger in the
  // next.
  const [state, setState] = useState<State>({})
  const [open, setOpen] = useState(false)
  const { isInstalling = false } = state
  // Depends on isInstalling alone, so moving from one installing state to another keeps the timer
  // running: Downloading at 0 s and Installing at 6 s still fails at 10 s. The failed state leaves
  // isInstalling unset, which ends the cycle. Cancelling just hides the dialog and does not stop
  // the timer.
  useEffect(() => {
    if (!isInstalling) return
    // The third argument is what setTimeout passes to setState when it fires.
    const timer = setTimeout(setState, FAILS_AFTER_MS, STATES['Download failed'])
    return () => clearTimeout(timer)
  }, [isInstalling])
  return (
    <Samples title="Update">
      <Sample title="UpdateDialog">
        {Object.entries(STATES).map(([name, shown]) => (
          <Button
            key={name}
            variant="outline"
            onClick={() => {
              setState(shown)
              setOpen(true)
            }}
          >
            {name}
          </Button>
        ))}
      </Sample>
      <UpdateDialog
        open={open}
        version="1.8.0"
        notes={null}
        isInstalling={false}
        download={null}
        error={false}
        onCancel={() => setOpen(false)}
        onUpdate={() => setState(STATES.Downloading ?? {})}
        {...state}
      />
    </Samples>
  )
}
