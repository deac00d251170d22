/*
 * Shows a working sample of the workflow canvas, in which three pools of clips lead to a settings
 * node and from there to an output node. The clip lists live in the page's state and reach the
 * nodes through a context rather than through node data, so the node arrays can stay constant.
 * Edges are worked out anew from the lists whenever these change. A switch exchanges the sample
 * for a far larger canvas, and another disables the reset.
 */
import { type Edge, type Node, type NodeProps, Position } from '@xyflow/react'
import { Plus, Trash2 } from 'lucide-react'
import { createContext, useContext, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { StepLabel } from '../help/StepLabel'
import { TutorialButton } from '../help/Tutorial'
import { FileDropZone } from '../kit/canvas/FileDropZone'
import { ColoredSourceHandle, TargetHandle } from '../kit/canvas/handles'
import { CANVAS_LIST } from '../kit/canvas/markers'
import { CanvasEmptyHint, CanvasWarning, NodeCard, NodeFrame } from '../kit/canvas/nodeParts'
import { canvasCursorStyle, WorkflowCanvas } from '../kit/canvas/WorkflowCanvas'
import {
  makeResetNode,
  WorkflowResetContext,
  WorkflowResetNode,
} from '../kit/canvas/WorkflowResetNode'
import { makeWorkflowEdge } from '../kit/canvas/workflowEdge'
import { CutText } from '../kit/content/CutText'
import { Button } from '../kit/controls/Button'
import { Label } from '../kit/controls/Label'
import { NumberStepper } from '../kit/controls/NumberStepper'
import { SettingField } from '../kit/controls/SettingField'
import { Slider } from '../kit/controls/Slider'
import { Switch } from '../kit/controls/Switch'
import { TopbarPortal } from '../kit/layout/TopbarPortal'
import { sampleThumbnail } from './sampleThumbnail'

const BLUE = '#3b82f6'
const VIOLET = '#8b5cf6'
const EMERALD = '#10b981'
const AMBER = '#f59e0b'
const ROSE = '#f43f5e'

/** The clips of each pool node, and the way to change them. */
type Pools = Record<string, string[]>
/**
 * With these defaults a node outside the provider sees no clips, and its changes go nowhere.
 */
const PoolsContext = createContext<{ pools: Pools; change(id: string, clips: string[]): void }>({
  pools: {},
  change: () => {},
})

type PoolNodeType = Node<{ color: string; label: 'vOpen' | 'vBody' | 'vEnd' }>

/**
 * The node's id is its key in the pools. Adding appends a name made from the current length, so a
 * list of three gains "IMG_3.mov". The digits of the id pick the pictures: "many-13" starts at 13
 * * 97 = 1261, while "vBody" has no digits and starts at 0. Removing works on a copy, so the list
 * held in state is not altered in place.
 */
function PoolNode({ id, data }: NodeProps<PoolNodeType>) {
  const { t } = useTranslation()
  const { pools, change } = useContext(PoolsContext)
  // A missing key counts as an empty list. The reset relies on this, as it drops all keys.
  const clips = pools[id] ?? []
  return (
    <NodeFrame
      color={data.color}
      label={`${t(`workflow.tabs.${data.label}`)} (${clips.length})`}
      className="w-[360px]"
      actions={
        <Button
          size="sm"
          variant="outline"
          onClick={() => change(id, [...clips, `IMG_${clips.length}.mov`])}
        >
          <Plus />
          {t('workflow.addVideo')}
        </Button>
      }
    >
      <FileDropZone
        extensions={['mp4', 'mov']}
        onFiles={(paths) => change(id, [...clips, ...paths])}
      >
        <NodeCard className="h-[288px] overflow-hidden">
          {clips.length === 0 ? (
            <CanvasEmptyHint title={t('workflow.emptyVideo')} hint={t('workflow.emptyVideoHint')} />
          ) : (
            <ul className={`grid grid-cols-1 gap-2 p-3 ${CANVAS_LIST}`}>
              {clips.map((clip, index) => (
                <Clip
                  // biome-ignore lint/suspicious/noArrayIndexKey: the same clip may be there twice
                  key={index}
                  name={clip}
                  picture={sampleThumbnail(Number(id.replace(/\D/g, '')) * 97 + index)}
                  onRemove={() => change(id, clips.toSpliced(index, 1))}
                />
              ))}
            </ul>
          )}
        </NodeCard>
      </FileDropZone>
      <TargetHandle position={Position.Left} />
      <ColoredSourceHandle position={Position.Right} stroke={data.color} />
    </NodeFrame>
  )
}

/**
 * Holds no state of its own: name, picture and removal come from the pool node. That suits the
 * list's index keys, which pass to other clips after a removal.
 */
function Clip(props: { name: string; picture: string; onRemove(): void }) {
  const { t } = useTranslation()
  return (
    <li className="flex items-center gap-3 rounded-lg border p-1.5">
      <img
        src={props.picture}
        alt=""
        loading="lazy"
        decoding="async"
        className="size-10 shrink-0 rounded-md object-cover"
      />
      <CutText className="min-w-0 grow text-sm">{props.name}</CutText>
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label={t('sceneDetector.removeVideo')}
        onClick={props.onRemove}
      >
        <Trash2 />
      </Button>
    </li>
  )
}

function SettingsNode() {
  const { t } = useTranslation()
  // Kept in this node alone, so it is lost when the canvas is mounted again.
  const [tolerance, setTolerance] = useState(2)
  // The large canvas shows ten of these nodes at once, so a fixed id would tie several labels to
  // the same switch.
  const keepAudio = useId()
  return (
    <NodeFrame color={AMBER} label={t('workflow.combineTitle')} className="w-[420px]">
      <TargetHandle position={Position.Left} />
      <NodeCard className="gap-5 p-4">
        <SettingField
          label={t('review.durationTolerance')}
          hint={t('refactor.tolerance.hint')}
          example={t('refactor.tolerance.example')}
        >
          <NumberStepper
            aria-label={t('review.durationTolerance')}
            value={tolerance}
            onChange={setTolerance}
            min={0}
            max={30}
          />
        </SettingField>
        <div className="flex items-center justify-between gap-4">
          <Label htmlFor={keepAudio}>{t('import.keepAudio')}</Label>
          <Switch id={keepAudio} />
        </div>
        <Slider aria-label={t('import.keepAudio')} defaultValue={60} />
      </NodeCard>
      <ColoredSourceHandle position={Position.Bottom} stroke={AMBER} />
    </NodeFrame>
  )
}

function OutputNode() {
  const { t } = useTranslation()
  const { pools } = useContext(PoolsContext)
  // A missing list and an empty one both fail the check. At the start "vEnd" has no list, so the
  // warning shows and the button is disabled.
  const complete = ['vOpen', 'vBody', 'vEnd'].every((id) => pools[id]?.length)
  return (
    <NodeFrame color={ROSE} label={t('workflow.outputTitle')} className="w-[420px]">
      <TargetHandle position={Position.Top} />
      <NodeCard className="gap-3 p-4">
        {!complete && <CanvasWarning>{t('review.estimateFailed')}</CanvasWarning>}
        <Button disabled={!complete}>{t('output.createButton')}</Button>
      </NodeCard>
    </NodeFrame>
  )
}

/**
 * The keys are spelled out so that the translation call accepts them as known ones.
 */
type StepNodeType = Node<{ labelKey: 'workflow.step1' | 'workflow.step2' | 'workflow.step3' }>

function StepNode({ data: { labelKey } }: NodeProps<StepNodeType>) {
  const { t } = useTranslation()
  return (
    <StepLabel labelKey={labelKey} workflow="video-workflow">
      {labelKey === 'workflow.step1' && t('workflow.step1Note')}
    </StepLabel>
  )
}

/**
 * Each key must equal the type of a node in the arrays below. The object stays outside the
 * component because React Flow expects the same one on every render.
 */
const NODE_TYPES = {
  reset: WorkflowResetNode,
  step: StepNode,
  pool: PoolNode,
  settings: SettingsNode,
  output: OutputNode,
}

/**
 * Step labels are fixed captions, so they can be neither dragged nor selected.
 */
const label = (id: string, x: number, y: number, labelKey: string): Node => ({
  id,
  type: 'step',
  position: { x, y },
  data: { labelKey },
  draggable: false,
  selectable: false,
})
/**
 * Unlike the labels, cards carry the canvas cursor style and keep the default dragging and
 * selecting.
 */
export const card = (id: string, type: string, x: number, y: number, data = {}): Node => ({
  id,
  type,
  position: { x, y },
  data,
  style: canvasCursorStyle,
})

/**
 * Pool ids double as keys in the pools and as ends of the edges, so a changed id must change there
 * too. The pools are 360 wide and start 440 apart, which leaves a gap of 80 between them.
 */
const NODES = [
  makeResetNode(-156),
  label('step-1', 0, -156, 'workflow.step1'),
  label('step-2', 1440, -100, 'workflow.step2'),
  label('step-3', 1440, 400, 'workflow.step3'),
  card('vOpen', 'pool', 0, 0, { color: BLUE, label: 'vOpen' }),
  card('vBody', 'pool', 440, 0, { color: VIOLET, label: 'vBody' }),
  card('vEnd', 'pool', 880, 0, { color: EMERALD, label: 'vEnd' }),
  card('settings', 'settings', 1440, 0),
  card('output', 'output', 1440, 500),
]
/**
 * Settings and output are left out, so the first view is about the pools.
 */
const FIRST_IN_VIEW = ['reset', 'step-1', 'vOpen', 'vBody', 'vEnd']

const clipNames = (count: number) =>
  Array.from({ length: count }, (_, index) => `Váy hoa mùa hè, cảnh quay ngoài trời ${index}.mp4`)

/**
 * The last argument tells whether the source is filled. The edge to the output needs all three
 * pools: with "vEnd" empty, the first two edges get true and the other two false.
 */
function edgesOf(pools: Pools): Edge[] {
  const filled = (id: string) => Boolean(pools[id]?.length)
  return [
    makeWorkflowEdge('vOpen', 'settings', BLUE, filled('vOpen')),
    makeWorkflowEdge('vBody', 'settings', VIOLET, filled('vBody')),
    makeWorkflowEdge('vEnd', 'settings', EMERALD, filled('vEnd')),
    makeWorkflowEdge('settings', 'output', AMBER, ['vOpen', 'vBody', 'vEnd'].every(filled)),
  ]
}

/** Sixty nodes, fifty of them with ten pictures each: far more than any workflow has. */
const MANY = Array.from({ length: 60 }, (_, index) => {
  // Twelve columns make five rows. Index 17 gives column 5 and row 1, thus x 2400 and y 440.
  // Columns 5 and 11 hold settings nodes, ten in all, and the rest are pools.
  const [column, row] = [index % 12, Math.floor(index / 12)]
  const color = [BLUE, VIOLET, EMERALD][index % 3]
  return column % 6 === 5
    ? card(`many-${index}`, 'settings', column * 480, row * 440)
    : card(`many-${index}`, 'pool', column * 480, row * 440, { color, label: 'vBody' })
})
/**
 * Leaving out the first node shifts the index by one, so the entry at index names the node before
 * the current one. The result is a chain of 59 edges, from "many-0" to "many-1" and onwards, with
 * every second one marked as filled.
 */
const MANY_EDGES = () =>
  MANY.slice(1).map((node, index) =>
    makeWorkflowEdge(MANY[index]?.id ?? '', node.id, BLUE, index % 2 === 0),
  )
/**
 * Every id gets ten names, also those of the settings nodes, which do not read them.
 */
const MANY_POOLS = Object.fromEntries(MANY.map((node) => [node.id, clipNames(10)]))

export function CanvasPage() {
  const { t } = useTranslation()
  const [busy, setBusy] = useState(false)
  const [many, setMany] = useState(false)
  // Both canvases share this record; their ids do not overlap. "vEnd" is absent on purpose of the
  // sample's empty state, and sixty clips in "vBody" make its list overflow the card.
  const [pools, setPools] = useState<Pools>({
    vOpen: clipNames(3),
    vBody: clipNames(60),
    ...MANY_POOLS,
  })
  const edges = useMemo(() => (many ? MANY_EDGES() : edgesOf(pools)), [many, pools])
  // A new object would render every reader of the context again, so it is kept until the pools
  // change. Flipping the running switch does not touch it.
  const value = useMemo(
    () => ({
      pools,
      // Building on the latest state keeps changes to other pools made in the same update.
      change: (id: string, clips: string[]) => setPools((old) => ({ ...old, [id]: clips })),
    }),
    [pools],
  )
  // The key mounts a new canvas when the size is switched, so nothing of the former one is carried
  // over. "many-13" lies one column and one row from "many-0", so the two span a block of two by
  // two nodes. Resetting empties the lists of both canvases, whichever is shown.
  return (
    <main className="grid gap-3 p-4">
      <div className="flex flex-wrap items-center gap-4 text-sm">
        <Label>
          <Switch checked={busy} onCheckedChange={setBusy} />
          Running
        </Label>
        <Label>
          <Switch checked={many} onCheckedChange={setMany} />
          60 nodes, 500 pictures
        </Label>
        <span id="dashboard-topbar-extra" className="ms-auto" />
      </div>
      <TopbarPortal>
        <TutorialButton workflow="video-workflow" />
      </TopbarPortal>
      <WorkflowResetContext value={{ disabled: busy, onReset: () => setPools({}) }}>
        <PoolsContext value={value}>
          <WorkflowCanvas
            key={String(many)}
            label={t('tools.videoWorkflow.name')}
            nodes={many ? MANY : NODES}
            nodeTypes={NODE_TYPES}
            edges={edges}
            firstInView={many ? ['many-0', 'many-13'] : FIRST_IN_VIEW}
          />
        </PoolsContext>
      </WorkflowResetContext>
    </main>
  )
}
