/*
 * Shows the cards and dialogs of the voice form side by side, each in the states that are hard to
 * reach by hand: loading, failed, empty, crowded and disabled. Small wrappers give each part what
 * it needs. `Source` combines a sample store with a query client that already holds, refuses or
 * withholds the sample voices, while `Transcript` and `Speed` keep the edited value in local
 * state. The dialogs are opened by buttons, and their outcome is decided by the handlers passed
 * in. `VoiceFormPage` then lists the combinations.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { type ReactNode, useState } from 'react'
import type { UserVoice, VoiceTemplate } from '../../../../common/voice'
import { Sample, Samples } from '../../../gallery/Sample'
import { LONG_NAME } from '../../../gallery/sampleData'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { Button } from '../../../kit/controls/Button'
import { SaveVoiceDialog } from '../form/SaveVoiceDialog'
import { SpeedCard } from '../form/SpeedCard'
import { TranscriptCard } from '../form/TranscriptCard'
import { VoiceSourceCard } from '../form/VoiceSourceCard'
import { DeleteVoiceDialog } from '../jobs/DeleteVoiceDialog'
import { VoiceJobKind } from '../jobs/VoiceJobKind'
import { VoiceJobStatusBadge } from '../jobs/VoiceJobStatusBadge'
import type { PickedRecording, ReferenceProbe } from '../work/recording/referenceClip'
import type { VoiceActions } from '../work/voiceActions'
import { EMPTY_DESIGN_SOURCE } from '../work/voiceDesign'
import type { VoiceJob } from '../work/voiceJob'
import type { VoiceSettings } from '../work/voiceSettings'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from '../work/voiceSource'
import type { VoiceAnswers } from '../work/voiceState'
import { SampleVoices, sampleJob, sampleStore } from './SampleVoices'

/**
 * One name is overlong on purpose of layout, and several carry Vietnamese marks.
 */
const NAMES = ['Lan, miền Nam', 'Minh', LONG_NAME, 'Cô giáo Thảo', 'Anh Tuấn', 'Bé Na']

const previewUrl = '/sample.wav'

/**
 * Ids are the positions as text, so a sample can choose the second voice with '1'. Names start
 * over after the sixth, and the remainder keeps the index inside the list, which is what the cast
 * relies on. Durations grow by a second each: 6.2, 7.2 and so on.
 */
const templates = (count: number): VoiceTemplate[] =>
  Array.from({ length: count }, (_, index) => ({
    id: String(index),
    name: NAMES[index % NAMES.length] as string,
    durationSeconds: 6.2 + index,
    previewUrl,
  }))

/**
 * Builds on the sample voices, so ids and names match theirs. The voice with id '1' has a duration
 * of 0, which puts that case into any list of two or more.
 */
const userVoices = (count: number): UserVoice[] =>
  templates(count).map((voice) => ({
    ...voice,
    durationSeconds: voice.id === '1' ? 0 : 9.6,
    refText: '',
    createdAt: '',
    refAudioKey: voice.id,
    sizeBytes: 1,
  }))

/**
 * A recording that has been read successfully, as opposed to the running probe that `sampleStore`
 * starts from.
 */
const clip: ReferenceProbe = {
  status: 'ok',
  info: { path: '/voices/samples/1.ref.wav', sizeBytes: 921_600, durationSeconds: 9.6 },
}
/**
 * It has 99 characters. Repeated nine times it makes 891, more than the balance of 500 it is shown
 * with under "Script".
 */
const TEXT =
  'Chị em ơi, chiếc váy hoa này mặc lên là xinh ngay, vải mát, không nhăn, đi làm hay đi chơi đều hợp.'

/**
 * Fills up the whole source, because `sampleStore` merges settings at the top level only: a
 * partial `cloneSource` would replace the default and lose its other fields.
 */
const cloning = (source: Partial<VoiceSource>) => ({
  cloneSource: { ...DEFAULT_VOICE_SOURCE, ...source },
})
const mine = cloning({ sourceType: 'user' })
const upload = (refText = '') => cloning({ sourceType: 'upload', refText })

interface SourceProps {
  settings?: Partial<VoiceSettings>
  recording?: Partial<PickedRecording>
  answers?: VoiceAnswers
  /** What the service answers; without it no answer comes. */
  samples?: VoiceTemplate[] | Error
  /**
   * Reaches the card as `isLocked` in the state.
   */
  disabled?: boolean
}

/**
 * One voice source card with its own store and query client, so that samples on the page do not
 * share a choice or a cached answer.
 */
function Source({ settings, recording, answers, samples, disabled = false }: SourceProps) {
  // A gender is chosen beforehand, so the design samples do not start out empty. `settings` is
  // spread after it and may replace it.
  const design = { ...EMPTY_DESIGN_SOURCE, gender: 'female' } as const
  // Kept in state, since a new client at each render would lose the cache and ask again.
  const [client] = useState(() => clientWith(samples))
  return (
    <QueryClientProvider client={client}>
      <SampleVoices
        store={sampleStore({ design, ...settings }, recording)}
        answers={answers}
        state={{ isLocked: disabled }}
      >
        <Node width={520}>
          <VoiceSourceCard />
        </Node>
      </SampleVoices>
    </QueryClientProvider>
  )
}

/**
 * Puts the query for the sample voices into one of three states: a list is there at once, an
 * `Error` makes it fail, and nothing at all leaves it loading.
 */
function clientWith(samples: SourceProps['samples']) {
  const never = new Promise<never>(() => {})
  // Without this a failing query would be tried again with pauses, and the failed state would show
  // up late.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  // An empty array belongs here too: it is an answer with no voices in it, unlike a missing one.
  if (Array.isArray(samples)) client.setQueryData(['sample-voices'], samples)
  else {
    // `prefetchQuery` does not reject when the query fails; the error is stored in the cache,
    // where the card's query can find it. So the promise needs no handling here.
    client.prefetchQuery({
      queryKey: ['sample-voices'],
      queryFn: () => (samples ? Promise.reject(samples) : never),
      retry: false,
    })
  }
  return client
}

/**
 * Frames a card at a fixed width. The label is empty and the class hides a first child, which
 * leaves the card itself in view.
 */
const Node = ({ width, children }: { width: number; children: ReactNode }) => (
  <div style={{ width }}>
    <NodeFrame label="" className="*:first:hidden">
      {children}
    </NodeFrame>
  </div>
)

/**
 * Text from the props is only the starting value; after that the sample can be typed in. A balance
 * that is left out becomes null, meaning that it is not known.
 */
function Transcript(props: { text?: string; balance?: number | null; disabled?: boolean }) {
  const [text, setText] = useState(props.text ?? '')
  return (
    <Node width={480}>
      <TranscriptCard
        balance={props.balance ?? null}
        disabled={props.disabled ?? false}
        className="h-[300px]"
        text={text}
        onChange={setText}
      />
    </Node>
  )
}

/**
 * Starts at the given speed and then follows the control, so the sample can be tried out.
 */
function Speed(props: { speed: number; disabled?: boolean }) {
  const [speed, setSpeed] = useState(props.speed)
  return (
    <Node width={440}>
      <SpeedCard speed={speed} disabled={props.disabled ?? false} onChange={setSpeed} />
    </Node>
  )
}

type Keep = VoiceActions['handleKeepVoice']

/**
 * Shows the dialog for one outcome of saving, which `onKeep` decides: null for success, a message
 * key for a failure, and a promise that never settles to hold it in the saving state.
 */
function KeepVoice({ label, onKeep }: { label: string; onKeep: Keep }) {
  const design = { gender: 'female', age: 'elderly', pitch: '' } as const
  const [open, setOpen] = useState(false)
  return (
    <SampleVoices store={sampleStore({ design })} actions={{ handleKeepVoice: onKeep }}>
      <Button variant="outline" onClick={() => setOpen(true)}>
        {label}
      </Button>
      <SaveVoiceDialog job={sampleJob('1', {})} open={open} onClose={() => setOpen(false)} />
    </SampleVoices>
  )
}

/**
 * Each entry is laid over a completed clone from `sampleJob`. Those without a status are therefore
 * completed, and differ in section, download or saved file.
 */
const JOBS: Partial<VoiceJob>[] = [
  { status: 'queued' },
  { status: 'processing', kind: 'design' },
  { status: 'failed', section: 'open' },
  { section: 'body' },
  { downloadFailed: true, kind: 'design', section: 'end' },
  { downloadExpired: true },
  { localPath: '/voices/voice_1.wav' },
]

const Jobs = () => (
  <ul className="grid gap-3">
    {JOBS.map((state, index) => {
      // The index becomes the id, which also serves as the list key.
      const job = sampleJob(`${index}`, state)
      return (
        <li key={job.id} className="flex items-center justify-between gap-6">
          <VoiceJobKind job={job} />
          <VoiceJobStatusBadge job={job} />
        </li>
      )
    })}
  </ul>
)

/**
 * Confirming and cancelling both just close the dialog, so the sample can be opened again and
 * nothing is deleted.
 */
function DeleteVoice({ job }: { job: VoiceJob }) {
  // The job doubles as the open state: null means that no dialog is shown.
  const [deleted, setDeleted] = useState<VoiceJob | null>(null)
  const close = () => setDeleted(null)
  return (
    <>
      <Button variant="outline" onClick={() => setDeleted(job)}>
        Delete a voice
      </Button>
      <DeleteVoiceDialog job={deleted} onConfirm={close} onCancel={close} />
    </>
  )
}

/** What a voice-over is made from, and what becomes of it. */
export const VoiceFormPage = () => (
  <Samples title="Voice form">
    <Sample title="Sample voices: some, many, loading, failed, none, disabled">
      <Source samples={templates(5)} settings={cloning({ templateId: '1' })} />
      <Source samples={templates(40)} />
      <Source />
      <Source samples={new Error('offline')} />
      <Source samples={[]} />
      <Source samples={templates(3)} disabled />
    </Sample>
    <Sample title="Design">
      <Source settings={{ mode: 'design' }} />
      <Source settings={{ mode: 'design' }} disabled />
    </Sample>
    <Sample title="Own voices: none, some, many, failed">
      <Source settings={mine} />
      <Source
        settings={cloning({ sourceType: 'user', userVoiceId: '2' })}
        answers={{ voices: userVoices(4) }}
      />
      <Source settings={mine} answers={{ voices: userVoices(30) }} />
      <Source settings={mine} answers={{ areVoicesMissing: true }} />
    </Sample>
    <Sample title="A new recording">
      <Source settings={upload()} />
      <Source settings={upload()} recording={{ path: '/clips/Giọng Lan.m4a', modelShare: 0.42 }} />
      <Source settings={upload(TEXT)} recording={{ probe: clip }} />
      <Source settings={upload()} recording={{ probe: clip }} answers={{ knowsWords: false }} />
      <Source
        settings={upload(TEXT.repeat(6))}
        recording={{
          path: `/clips/${LONG_NAME}.mp4`,
          probe: {
            status: 'error',
            error: { path: '', messageKey: 'voice.clone.audioTrimFailed' },
          },
        }}
      />
      <Source settings={upload(TEXT.repeat(3))} recording={{ probe: clip }} />
    </Sample>
    <Sample title="Script">
      <Transcript />
      <Transcript text={TEXT} balance={5000} />
      <Transcript text={TEXT.repeat(9)} balance={500} />
      <Transcript text={TEXT} balance={1e9} disabled />
    </Sample>
    <Sample title="Speed">
      <Speed speed={1} />
      <Speed speed={1.35} />
      <Speed speed={1.25} disabled />
    </Sample>
    <Sample title="VoiceJobKind, VoiceJobStatusBadge, DeleteVoiceDialog">
      <Jobs />
      <DeleteVoice job={sampleJob('saved', { localPath: '/voices/voice_1.wav' })} />
      <DeleteVoice job={sampleJob('waiting', { status: 'queued' })} />
      <DeleteVoice job={sampleJob('failed', { status: 'failed' })} />
    </Sample>
    <Sample title="SaveVoiceDialog">
      <KeepVoice label="Save a voice" onKeep={async () => null} />
      <KeepVoice label="Saving" onKeep={() => new Promise(() => {})} />
      <KeepVoice label="Failed" onKeep={async () => 'voice.errors.audioFileMissing'} />
    </Sample>
  </Samples>
)
