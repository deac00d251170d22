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
import type { RefClipState, ReferenceProbe } from '../work/recording/referenceClip'
import { type DesignSource, EMPTY_DESIGN_SOURCE } from '../work/voiceDesign'
import type { VoiceJob } from '../work/voiceJobs'
import { DEFAULT_VOICE_SOURCE, type VoiceGenMode, type VoiceSource } from '../work/voiceSource'
import { sampleJob } from './sampleBatch'

const NAMES = ['Lan, miền Nam', 'Minh', LONG_NAME, 'Cô giáo Thảo', 'Anh Tuấn', 'Bé Na']

const previewUrl = '/sample.wav'

const templates = (count: number): VoiceTemplate[] =>
  Array.from({ length: count }, (_, index) => ({
    id: String(index),
    name: NAMES[index % NAMES.length] as string,
    durationSeconds: 6.2 + index,
    previewUrl,
  }))

const userVoices = (count: number): UserVoice[] =>
  templates(count).map((voice) => ({
    ...voice,
    durationSeconds: voice.id === '1' ? 0 : 9.6,
    refText: '',
    createdAt: '',
    refAudioKey: voice.id,
    sizeBytes: 1,
  }))

const idle: RefClipState = {
  language: 'vi',
  onLanguageChange() {},
  analyzing: false,
  modelProgress: null,
  knowsWords: true,
}
const clip: ReferenceProbe = {
  status: 'ok',
  info: { path: '/voices/samples/1.ref.wav', sizeBytes: 921_600, durationSeconds: 9.6 },
}
const upload: VoiceSource = { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload' }
const TEXT =
  'Chị em ơi, chiếc váy hoa này mặc lên là xinh ngay, vải mát, không nhăn, đi làm hay đi chơi đều hợp.'

interface SourceProps {
  genMode?: VoiceGenMode
  disabled?: boolean
  /** What the service answers; without it no answer comes. */
  samples?: VoiceTemplate[] | Error
  voices?: UserVoice[]
  onReload?(): void
  source?: VoiceSource
  probe?: ReferenceProbe
  refClip?: Partial<RefClipState>
}

function Source(props: SourceProps) {
  const [genMode, setGenMode] = useState(props.genMode ?? 'template')
  const [design, setDesign] = useState<DesignSource>({ ...EMPTY_DESIGN_SOURCE, gender: 'female' })
  const [source, setSource] = useState(props.source ?? DEFAULT_VOICE_SOURCE)
  const [voices, setVoices] = useState(props.voices ?? [])
  const [language, setLanguage] = useState(idle.language)
  const [confirmed, setConfirmed] = useState(false)
  const [client] = useState(() => clientWith(props.samples))
  return (
    <QueryClientProvider client={client}>
      <Node width={520}>
        <VoiceSourceCard
          genMode={genMode}
          disabled={props.disabled ?? false}
          designSource={design}
          cloneSource={source}
          userVoices={voices}
          probe={props.probe ?? null}
          refClip={{ ...idle, language, onLanguageChange: setLanguage, ...props.refClip }}
          uploadConfirmed={confirmed}
          onGenModeChange={setGenMode}
          onDesignChange={setDesign}
          onCloneChange={setSource}
          onPickAudio={() => {}}
          onUploadConfirmedChange={setConfirmed}
          onReloadUserVoices={props.onReload}
          onRenameUserVoice={({ id }, name) =>
            setVoices(voices.map((voice) => (voice.id === id ? { ...voice, name } : voice)))
          }
          onRemoveUserVoice={({ id }) => setVoices(voices.filter((voice) => voice.id !== id))}
        />
      </Node>
    </QueryClientProvider>
  )
}

function clientWith(samples: SourceProps['samples']) {
  const never = new Promise<never>(() => {})
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  if (Array.isArray(samples)) client.setQueryData(['sample-voices'], samples)
  else {
    client.prefetchQuery({
      queryKey: ['sample-voices'],
      queryFn: () => (samples ? Promise.reject(samples) : never),
      retry: false,
    })
  }
  return client
}

const Node = ({ width, children }: { width: number; children: ReactNode }) => (
  <div style={{ width }}>
    <NodeFrame label="" className="*:first:hidden">
      {children}
    </NodeFrame>
  </div>
)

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

function Speed(props: { speed: number; disabled?: boolean }) {
  const [speed, setSpeed] = useState(props.speed)
  return (
    <Node width={440}>
      <SpeedCard speed={speed} disabled={props.disabled ?? false} onChange={setSpeed} />
    </Node>
  )
}

function KeepVoice({ saving = false, error }: { saving?: boolean; error?: string }) {
  const [open, setOpen] = useState(false)
  const [name, setName] = useState('Nữ · Lớn tuổi')
  return (
    <>
      <Button variant="outline" onClick={() => setOpen(true)}>
        {saving ? 'Saving' : error ? 'Failed' : 'Save a voice'}
      </Button>
      <SaveVoiceDialog
        open={open}
        name={name}
        saving={saving}
        error={error ?? null}
        onNameChange={setName}
        onSave={() => setOpen(false)}
        onCancel={() => setOpen(false)}
      />
    </>
  )
}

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

function DeleteVoice({ job }: { job: VoiceJob }) {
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
      <Source samples={templates(5)} source={{ ...DEFAULT_VOICE_SOURCE, templateId: '1' }} />
      <Source samples={templates(40)} />
      <Source />
      <Source samples={new Error('offline')} />
      <Source samples={[]} />
      <Source samples={templates(3)} disabled />
    </Sample>
    <Sample title="Design">
      <Source genMode="design" />
      <Source genMode="design" disabled />
    </Sample>
    <Sample title="Own voices: none, some, many, failed">
      <Source genMode="mine" />
      <Source
        genMode="mine"
        voices={userVoices(4)}
        source={{ ...DEFAULT_VOICE_SOURCE, sourceType: 'user', userVoiceId: '2' }}
      />
      <Source genMode="mine" voices={userVoices(30)} />
      <Source genMode="mine" onReload={() => {}} />
    </Sample>
    <Sample title="A new recording">
      <Source genMode="mine" source={upload} />
      <Source
        genMode="mine"
        source={upload}
        probe={{ status: 'probing', path: '/clips/Giọng Lan.m4a' }}
        refClip={{ analyzing: true, modelProgress: 0.42 }}
      />
      <Source genMode="mine" source={{ ...upload, refText: TEXT }} probe={clip} />
      <Source genMode="mine" source={upload} probe={clip} refClip={{ knowsWords: false }} />
      <Source
        genMode="mine"
        source={{ ...upload, refText: TEXT.repeat(6) }}
        probe={{
          status: 'error',
          error: { path: `/clips/${LONG_NAME}.mp4`, messageKey: 'voice.clone.audioTrimFailed' },
        }}
      />
      <Source genMode="mine" source={{ ...upload, refText: TEXT.repeat(3) }} probe={clip} />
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
      <KeepVoice />
      <KeepVoice saving />
      <KeepVoice error="The audio file has been moved or deleted - pick another file" />
    </Sample>
  </Samples>
)
