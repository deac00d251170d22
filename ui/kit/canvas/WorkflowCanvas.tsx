import { useAtom } from '@xstate/store-react'
import { Background, Controls, type Edge, type NodeTypes, Panel, ReactFlow } from '@xyflow/react'
import type { CSSProperties, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CanvasGuidePopover } from './CanvasGuidePopover'
import './canvas.css'
import { CanvasHint } from './CanvasHint'
import { markCanvasGuideSeen } from './canvasGuideSeen'
import { type CanvasView, roomAt } from './canvasView'
import { FitViewButton, ZoomLockButton } from './controls'
import { FollowFocus } from './FollowFocus'
import { FollowWindow } from './FollowWindow'
import { InitialViewport } from './InitialViewport'
import type { Step } from './placeSteps'
import { StepBelow } from './StepBelow'
import { zoomLock } from './zoomLock'

export const canvasProOptions = { hideAttribution: true }

/** The arrows' own names are made of ids. */
const HIDDEN_FROM_READERS = { domAttributes: { 'aria-hidden': true } }

interface WorkflowCanvasProps {
  /** Names the canvas for a screen reader. */
  label: string
  /** Read once: the canvas keeps them, with the sizes that it measures. */
  nodes: Step[]
  nodeTypes: NodeTypes
  edges: Edge[]
  /** Where the user goes on: it is in view at first, and "fit view" leads there. */
  due: CanvasView
  /** Leads to what is out of view. */
  signpost: ReactNode
}

/** A workflow's fixed graph. The user moves the view, never the steps. */
export function WorkflowCanvas(props: WorkflowCanvasProps) {
  const { label, nodes, nodeTypes, edges, due, signpost } = props
  const { t } = useTranslation()
  const room = roomAt(useAtom(zoomLock))
  return (
    <div data-slot="canvas" className="h-full min-h-[440px] overflow-hidden rounded-2xl border">
      <h1 className="sr-only">{label}</h1>
      <ReactFlow
        // The library calls it an application, in which a screen reader reads out controls only.
        ref={(canvas) => canvas?.setAttribute('role', 'region')}
        aria-label={label}
        style={{ '--window': room, '--room': room } as CSSProperties}
        defaultNodes={nodes}
        nodeTypes={nodeTypes}
        edges={edges}
        minZoom={0.2}
        nodesDraggable={false}
        nodesConnectable={false}
        elementsSelectable={false} // the arrows of a selected step would cross the others
        nodesFocusable={false}
        edgesFocusable={false}
        disableKeyboardA11y
        deleteKeyCode={null}
        selectionKeyCode={null}
        defaultEdgeOptions={HIDDEN_FROM_READERS}
        onMove={(gesture) => gesture && markCanvasGuideSeen()}
        proOptions={canvasProOptions}
        ariaLabelConfig={{
          'controls.ariaLabel': t('workflow.canvasGuide.buttons'),
          'controls.zoomIn.ariaLabel': t('videoEditor.timeline.zoomIn'),
          'controls.zoomOut.ariaLabel': t('videoEditor.timeline.zoomOut'),
        }}
      >
        <Background />
        <InitialViewport view={due} />
        <FollowFocus />
        <FollowWindow />
        {nodes.map(
          ({ id, data: { above } }) => above && <StepBelow key={id} id={id} above={above} />,
        )}
        <Panel
          position="top-left"
          className="group @container pointer-events-none top-4 right-4 left-11 m-0 flex items-start justify-between gap-2 *:pointer-events-auto"
        >
          {/* Where there is no room for both, signposts are the easier way to the other steps. */}
          <div className="@max-4xl:group-has-[[data-slot=signpost]_button]:hidden">
            <CanvasHint />
          </div>
          <div data-slot="signpost" className="ms-auto shrink-0">
            {signpost}
          </div>
        </Panel>
        <Controls showInteractive={false} showFitView={false}>
          <FitViewButton due={due} />
          <ZoomLockButton />
          <CanvasGuidePopover />
        </Controls>
      </ReactFlow>
    </div>
  )
}
