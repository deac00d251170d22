/*
 * Lays out the parts of the video workflow's nodes on one canvas, with sample data in place of a
 * running workflow. NODES pairs each card with a type that NODE_TYPES maps to a component, and the
 * next-step cards get their counts and targets as node data. Around the canvas stand a router with
 * the project routes and a machine snapshot with an open project, for the parts that look for
 * either.
 */
import {
  createMemoryHistory,
  createRootRoute,
  createRouter,
  RouterProvider,
} from '@tanstack/react-router'
import type { Node, NodeProps } from '@xyflow/react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { createActor } from 'xstate'
import {
  type AudioVolumes,
  DEFAULT_AUDIO_VOLUMES,
  DEFAULT_SECTION_DURATIONS,
} from '../../common/media'
import type { MediaPools } from '../../common/pools'
import { AppMachineContext } from '../app/appMachine'
import { projectMachine } from '../app/projectMachine'
import { projectRoutes } from '../app/projectRoutes'
import { StepLabel } from '../help/StepLabel'
import { NodeCard, NodeFrame } from '../kit/canvas/nodeParts'
import { WorkflowCanvas } from '../kit/canvas/WorkflowCanvas'
import { NEXT_STEP_COLORS, NextStepNode, NextStepRow } from '../nextStep/NextStepNode'
import type { NextStepTarget } from '../nextStep/useNextStep'
import { appSnapshot } from '../testing/appSnapshot'
import { AudioMixField } from '../video/AudioMixField'
import { EMPTY_POOLS, newPoolItems } from '../video/pools'
import { SectionSecondsField } from '../video/SectionSecondsField'
import { card } from './CanvasPage'
import { projects } from './sampleData'

/**
 * Begins with the empty pools, so those not named here stay empty. The opening clip is marked as
 * failed to normalize, which lets the mix field be seen with a broken item.
 */
const POOLS: MediaPools = {
  ...EMPTY_POOLS,
  vOpen: newPoolItems(['/clips/damaged.mp4']).map((item) => ({
    ...item,
    normalizeStatus: 'error',
  })),
  vBody: newPoolItems(['/clips/clip.wav']),
  aBody: newPoolItems(['/clips/voice.wav']),
}

/**
 * Keeps both values in its own state, so the fields react to the user while nothing outside the
 * node changes.
 */
function SettingsNode() {
  const { t } = useTranslation()
  const [seconds, setSeconds] = useState(DEFAULT_SECTION_DURATIONS)
  const [volumes, setVolumes] = useState<AudioVolumes>(DEFAULT_AUDIO_VOLUMES)
  return (
    <NodeFrame color="#f59e0b" label={t('workflow.combineTitle')} className="w-[420px]">
      <NodeCard className="gap-5 p-4">
        <SectionSecondsField value={seconds} onChange={setSeconds} />
        <AudioMixField idPrefix="gallery" pools={POOLS} value={volumes} onChange={setVolumes} />
      </NodeCard>
    </NodeFrame>
  )
}

type NextNodeType = Node<{ made: number; unit: 'video' | 'voice'; targets: NextStepTarget[] }>

/**
 * Turns a count into paths: made = 3 gives video_1.mp4 to video_3.mp4, and made = 0 gives an empty
 * list, the case before anything has been produced.
 */
const NextNode = ({ data: { made, unit, targets } }: NodeProps<NextNodeType>) => (
  <NextStepNode
    paths={Array.from({ length: made }, (_, index) => `/videos/video_${index + 1}.mp4`)}
    unit={unit}
    targets={targets}
  />
)

const TO_POOLS: NextStepTarget[] = [
  { target: 'video-workflow', pools: ['vOpen', 'vBody', 'vEnd', 'aOpen', 'aBody', 'aEnd'] },
]
const TO_COME: NextStepTarget[] = [{ target: 'title-workflow' }, { target: 'tiktok-workflow' }]

/** The rows of tools without pools; no node has them while these tools are still being built. */
const RowsNode = () => (
  <NodeFrame color={NEXT_STEP_COLORS.stroke} label="NextStepRow" className="w-[440px]">
    <NodeCard className="gap-3 p-4">
      {TO_COME.map((target) => (
        <NextStepRow key={target.target} {...target} paths={['/videos/video_1.mp4']} />
      ))}
    </NodeCard>
  </NodeFrame>
)

const StepNode = () => <StepLabel labelKey="workflow.step2" workflow="video-workflow" />

/**
 * The second argument must be a key of NODE_TYPES. Cards of type 'next' also need the data object,
 * because NextNode destructures it without defaults.
 */
const NODES = [
  card('step', 'step', 0, -100),
  card('settings', 'settings', 0, 0),
  card('pools', 'next', 480, 0, { made: 3, unit: 'voice', targets: TO_POOLS }),
  card('no-voices', 'next', 480, 220, { made: 0, unit: 'voice', targets: TO_POOLS }),
  card('rows', 'rows', 480, 440),
  card('videos', 'next', 980, 0, { made: 3, unit: 'video', targets: TO_COME }),
  card('no-videos', 'next', 980, 220, { made: 0, unit: 'video', targets: TO_COME }),
]
/**
 * Kept outside the components so that it stays the same object across renders; React Flow treats a
 * new object as new node types and would mount the nodes again, losing the values typed into
 * SettingsNode.
 */
const NODE_TYPES = { settings: SettingsNode, next: NextNode, rows: RowsNode, step: StepNode }

const Canvas = () => (
  <main className="p-4">
    <WorkflowCanvas
      label={useTranslation().t('tools.videoWorkflow.name')}
      nodes={NODES}
      nodeTypes={NODE_TYPES}
      edges={[]}
      firstInView={NODES.map(({ id }) => id)}
    />
  </main>
)

/**
 * Takes the first sample project; with an empty list, id and name fall back to empty strings. The
 * actor is started here, since the snapshot merely carries a reference to it.
 */
function openProject() {
  const [project] = projects
  const input = { projectId: project?.id ?? '', projectName: project?.name ?? '' }
  return createActor(projectMachine, { input }).start()
}

/** What the steps of the video workflow are made of. */
export function VideoPage() {
  // The root draws Canvas, which places no Outlet, so the canvas shows whichever route matches.
  // The project routes are there to give links and navigation known targets.
  const [router] = useState(() => {
    const root = createRootRoute({ component: Canvas })
    const history = createMemoryHistory()
    return createRouter({ routeTree: root.addChildren(projectRoutes(root)), history })
  })
  // As an initializer this runs on mounting, not on each render, which would start another project
  // actor every time.
  const [snapshot] = useState(() => appSnapshot({ activeProjectRef: openProject() }))
  return (
    <AppMachineContext.Provider options={{ snapshot }}>
      <RouterProvider router={router} />
    </AppMachineContext.Provider>
  )
}
