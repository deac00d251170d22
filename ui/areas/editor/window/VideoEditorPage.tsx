/*
 * Lays out the editor: the bar on top, below it the media and the inspector side by side over the
 * timeline, and the preview beside them at full height. The sizes from `useEditorLayout` go to the
 * panes as inline styles, and the splitters hand new ones back through `resize`, which keeps them
 * within their limits. Whether the developer drawer is open is kept here, since the menu in the
 * bar and the drawer itself both change it.
 */
import { type ReactNode, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { useNews } from '../../../project/work'
import { ExportButton } from '../export/ExportButton'
import { InspectorPanel } from '../inspector/InspectorPanel'
import { LeftPanels } from '../panels/LeftPanels'
import { PlayerView } from '../preview/PlayerView'
import { TimelineView } from '../timeline/TimelineView'
import { useEditorShortcuts } from '../timeline/useEditorShortcuts'
import { editorWork } from '../work/editorWork'
import { DevDrawer } from './DevDrawer'
import { EditorMenu } from './EditorMenu'
import { EditorSplitter } from './EditorSplitter'
import { EditorTopBar } from './EditorTopBar'
import { useEditorLayout } from './useEditorLayout'

/** Fills the frame of the application. */
export function VideoEditorPage() {
  const { t } = useTranslation()
  // `sizes` knows only its fixed limits, not the room there is. The timeline is therefore capped
  // again by its class: in a column of 500 pixels, with a rem of 16, it is drawn at most 500 - 128
  // = 372 high, even where `sizes.timeline` says 560.
  const { sizes, resize } = useEditorLayout()
  const [isDeveloping, setDeveloping] = useState(false)
  // The shortcuts get the root element, which can hold the focus itself because of its `tabIndex`.
  const editor = useRef<HTMLDivElement>(null)
  useEditorShortcuts(editor)
  useNews(editorWork)
  return (
    <div
      ref={editor}
      data-fills-frame=""
      tabIndex={-1} // takes the focus of a press from the screen, which would be marked with the next key
      className="flex h-full flex-col overflow-hidden outline-none"
    >
      <h1 className="sr-only">{t('tools.videoEditor.name')}</h1>
      <EditorTopBar>
        <ExportButton />
        <EditorMenu isDeveloping={isDeveloping} onDevelopingChange={setDeveloping} />
      </EditorTopBar>
      <div className="relative flex min-h-0 grow [container-type:size]">
        {isDeveloping && <DevDrawer onClose={() => setDeveloping(false)} />}
        <div className="flex min-w-0 grow flex-col">
          <div className="flex min-h-0 grow">
            <EditorPane name="media" className="w-89 min-w-52 shrink grow">
              <LeftPanels />
            </EditorPane>
            <EditorSplitter
              pane="inspector"
              axis="x"
              label={t('videoEditor.inspector.selected')}
              size={sizes.inspector}
              onResize={(size) => resize('inspector', size)}
            />
            <EditorPane
              name="inspector"
              className="min-w-0 shrink"
              style={{ width: sizes.inspector }}
            >
              <InspectorPanel />
            </EditorPane>
          </div>
          <EditorSplitter
            pane="timeline"
            axis="y"
            label={t('videoEditor.timeline.layers')}
            size={sizes.timeline}
            onResize={(size) => resize('timeline', size)}
          />
          <EditorPane
            name="timeline"
            className="max-h-[calc(100%-8rem)]"
            style={{ height: sizes.timeline }}
          >
            <TimelineView />
          </EditorPane>
        </div>
        {/* As wide as a video is that has all of the height, but for the controls below it, which have to fit too. */}
        <EditorPane
          name="preview"
          className="min-w-72 border-s"
          style={{ width: 'calc((100cqh - 5.5rem) * 9 / 16 + 2rem)' }}
        >
          <PlayerView />
        </EditorPane>
      </div>
    </div>
  )
}

/**
 * The preview's width follows from the height of the row: at 900 pixels, with a rem of 16, it is
 * (900 - 88) * 9 / 16 + 32, which is about 489.
 */
interface EditorPaneProps {
  name: 'media' | 'inspector' | 'timeline' | 'preview'
  className?: string
  /**
   * Set where a size is computed: a width for the inspector and the preview, a height for the
   * timeline. The media pane passes none and grows into what the others leave.
   */
  style?: { width: string | number } | { height: number }
  /**
   * Reaches the section with `style`, through the rest of the props.
   */
  children?: ReactNode
}

/** Clips what is in it, and never scrolls itself. */
const EditorPane = ({ name, className, ...props }: EditorPaneProps) => (
  <section
    data-slot={`editor-${name}`}
    className={cn('relative flex shrink-0 flex-col overflow-clip', className)}
    {...props}
  />
)
