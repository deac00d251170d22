/*
 * Shows the content components in their various states, for checking by eye in the current
 * language. The page itself only lays out the samples; those that react to clicks are separate
 * components holding their own state, so a click renders just that sample again. The table rows
 * come from sample data, most other texts from the translations. Nothing that is changed here is
 * stored or sent.
 */
import {
  Check,
  CircleAlert,
  CircleCheck,
  Clock,
  Film,
  Info,
  LoaderCircle,
  TriangleAlert,
  X,
} from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction, AlertDescription, AlertTitle } from '../kit/content/Alert'
import { Collapsible, CollapsiblePanel, CollapsibleTrigger } from '../kit/content/Collapsible'
import { EmptyState } from '../kit/content/Empty'
import { FileName } from '../kit/content/FileName'
import { HeaderContent } from '../kit/content/HeaderContent'
import { Pager } from '../kit/content/Pager'
import { Skeleton } from '../kit/content/Skeleton'
import {
  Frame,
  Table,
  TableBody,
  TableCell,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableLoadingRow,
  TableRow,
} from '../kit/content/Table'
import { TablePagination } from '../kit/content/TablePagination'
import { Tabs, TabsContent, TabsList, TabsTab } from '../kit/content/Tabs'
import { Badge } from '../kit/controls/Badge'
import { Button } from '../kit/controls/Button'
import { Checkbox } from '../kit/controls/Checkbox'
import { PresetToggleGroup } from '../kit/controls/PresetToggleGroup'
import { Progress } from '../kit/controls/Progress'
import { SettingField } from '../kit/controls/SettingField'
import { StatusBadge } from '../kit/controls/StatusBadge'
import { Toggle, ToggleGroup, ToggleGroupItem } from '../kit/controls/Toggle'
import { Sample, Samples } from './Sample'
import { projects } from './sampleData'

/**
 * The file names stand in ever narrower rows, from 320 down to 60 pixels, each beside a badge that
 * takes part of the room. The second empty state has neither icon nor description and is busy, to
 * show the smallest form together with the waiting one.
 */
export function ContentPage() {
  const { t } = useTranslation()
  return (
    <Samples>
      <HeaderContent
        title={t('projects.pageTitle')}
        description={t('projects.subtitle')}
        note={<Badge variant="info">{t('nav.newBadge')}</Badge>}
        extra={<Button>{t('projects.createNew')}</Button>}
      />
      <Sample title="Table, framed, with pages">
        <FramedTable />
      </Sample>
      <Sample title="File names, with less and less room">
        <ul className="grid gap-1 text-sm">
          {[320, 200, 150, 120, 90, 60].map((width) => (
            <li key={width} className="flex gap-2" style={{ width }}>
              <FileName className="grow">Váy hoa mùa hè, cảnh quay ngoài trời.mp4</FileName>
              <Badge variant="success">12s</Badge>
            </li>
          ))}
        </ul>
      </Sample>
      <Sample title="Table, empty and loading">
        <Frame className="w-full">
          <Table>
            <TableHeader>
              <Headings />
            </TableHeader>
            <TableBody>
              <TableEmptyRow
                colSpan={3}
                title={t('projects.noResults')}
                description={t('projects.emptyState')}
                action={<Button size="sm">{t('projects.createNew')}</Button>}
              />
            </TableBody>
          </Table>
        </Frame>
        <Table>
          <TableHeader>
            <Headings />
          </TableHeader>
          <TableBody>
            <TableLoadingRow colSpan={3} />
          </TableBody>
        </Table>
      </Sample>
      <Sample title="Pager">
        <Pagers />
      </Sample>
      <Sample title="Tabs">
        <TabStrips />
      </Sample>
      <Toggles />
      <Messages />
      <Sample title="EmptyState, Skeleton">
        <EmptyState
          className="w-96 rounded-2xl border"
          icon={<Film />}
          title={t('output.emptyTitle')}
          description={t('output.emptyDesc')}
          actionLabel={t('output.createButton')}
        />
        <EmptyState
          className="w-96 rounded-2xl border"
          title={t('output.emptyTitle')}
          actionLabel={t('output.createButton')}
          busy
        />
        <div className="grid w-72 gap-3">
          <Skeleton className="h-32" />
          <Skeleton className="h-5 w-3/4" />
          <Skeleton className="h-5 w-1/2" />
        </div>
      </Sample>
    </Samples>
  )
}

/**
 * Shared by the empty and the loading table. Its three cells must agree with the column span of 3
 * given to their single body rows, or these rows no longer fit the table's width.
 */
function Headings() {
  const { t } = useTranslation()
  return (
    <TableRow>
      <TableHead>{t('projects.colName')}</TableHead>
      <TableHead>{t('projects.colUpdated')}</TableHead>
      <TableHead>{t('projects.colActions')}</TableHead>
    </TableRow>
  )
}

/**
 * The second row is marked as selected and its box starts ticked, but the two are set separately.
 * Ticking a box later leaves the row's mark as it was, since the boxes keep their own state.
 */
function FramedTable() {
  // The language is needed for the dates, so that they follow the language of the application and
  // not that of the system.
  const { t, i18n } = useTranslation()
  // Page 4 of 10 has neighbours on both sides. The figures fit together, as 97 entries at 10 a
  // page need 10 pages, the last with 7. Turning pages changes only the pagination; the rows above
  // stay the same.
  const [page, setPage] = useState(4)
  return (
    <Frame className="w-full">
      <Table>
        <TableHeader>
          <TableRow>
            <TableHead>
              <Checkbox aria-label={t('mediaLib.select')} />
            </TableHead>
            <TableHead>{t('projects.colName')}</TableHead>
            <TableHead>{t('projects.colUpdated')}</TableHead>
          </TableRow>
        </TableHeader>
        <TableBody>
          {projects.map((project, index) => (
            <TableRow key={project.id} data-state={index === 1 ? 'selected' : undefined}>
              <TableCell>
                <Checkbox aria-label={project.name} defaultChecked={index === 1} />
              </TableCell>
              <TableCell className="max-w-96 truncate leading-5" title={project.name}>
                {project.name}
              </TableCell>
              <TableCell>{new Date(project.updatedAt).toLocaleDateString(i18n.language)}</TableCell>
            </TableRow>
          ))}
        </TableBody>
      </Table>
      <TablePagination
        currentPage={page}
        totalPages={10}
        total={97}
        pageSize={10}
        onPageChange={setPage}
      />
    </Frame>
  )
}

/**
 * The first pager works, and its label follows the page. The second is disabled and stays on page
 * 2, so its handler has nothing to do.
 */
function Pagers() {
  const { t } = useTranslation()
  // The middle of three pages, so that a step is possible in both directions.
  const [page, setPage] = useState(2)
  return (
    <>
      <Pager
        label={t('tiktok.downloader.pageOf', { page, total: 3 })}
        currentPage={page}
        totalPages={3}
        onPageChange={setPage}
      />
      <Pager
        label={t('tiktok.downloader.loadingMore')}
        currentPage={2}
        totalPages={3}
        disabled
        onPageChange={() => {}}
      />
    </>
  )
}

function TabStrips() {
  const { t } = useTranslation()
  // As literals, these values combine with the prefix into translation keys that the type checker
  // can verify.
  const tabs = ['vOpen', 'vBody', 'vEnd'] as const
  // Two variants in two directions. The first two entries name no direction and so show what the
  // component does by itself.
  const strips = [
    { variant: 'default' },
    { variant: 'underline' },
    { variant: 'default', orientation: 'vertical' },
    { variant: 'underline', orientation: 'vertical' },
  ] as const
  // The variant belongs to the list and the remaining fields to the root, hence the split. Since
  // each variant occurs twice, the key needs both parts: ["default",{}] differs from
  // ["default",{"orientation":"vertical"}]. The disabled tab has no panel, as it cannot be chosen.
  return strips.map(({ variant, ...root }) => (
    <Tabs key={JSON.stringify([variant, root])} defaultValue="vOpen" {...root}>
      <TabsList variant={variant}>
        {tabs.map((tab) => (
          <TabsTab key={tab} value={tab}>
            {t(`workflow.tabs.${tab}`)}
          </TabsTab>
        ))}
        <TabsTab value="none" disabled>
          {t('refactor.comingSoon')}
        </TabsTab>
      </TabsList>
      {tabs.map((tab) => (
        <TabsContent key={tab} value={tab} className="p-2 text-sm">
          {t(`workflow.tabs.${tab}`)}
        </TabsContent>
      ))}
    </Tabs>
  ))
}

/**
 * The single toggles and both groups start from default values and then look after themselves.
 * Only the preset group is controlled, through the state below. The groups differ in direction
 * alone, which makes their layouts easy to compare.
 */
function Toggles() {
  const { t } = useTranslation()
  // Equals the value of the second preset, so that one is chosen at the start. A number that is in
  // no preset would match none of them.
  const [tolerance, setTolerance] = useState(2)
  // Built on each render because the labels depend on the current language.
  const presets = [
    { value: 1, label: t('refactor.tolerance.strict') },
    { value: 2, label: t('refactor.tolerance.normal') },
    { value: 5, label: t('refactor.tolerance.loose') },
  ]
  return (
    <Sample title="Toggle, ToggleGroup, PresetToggleGroup, SettingField">
      <Toggle defaultPressed>{t('editWorkflow.mute')}</Toggle>
      <Toggle variant="outline">{t('editWorkflow.mute')}</Toggle>
      <Toggle variant="outline" disabled>
        {t('editWorkflow.mute')}
      </Toggle>
      {(['horizontal', 'vertical'] as const).map((orientation) => (
        <ToggleGroup
          key={orientation}
          variant="outline"
          defaultValue={['b']}
          orientation={orientation}
          aria-label={t('voice.design.pitch.label')}
        >
          <ToggleGroupItem value="a">{t('voice.design.pitch.options.low')}</ToggleGroupItem>
          <ToggleGroupItem value="b">{t('voice.design.pitch.options.moderate')}</ToggleGroupItem>
          <ToggleGroupItem value="c">{t('voice.design.pitch.options.high')}</ToggleGroupItem>
        </ToggleGroup>
      ))}
      <SettingField
        className="w-96"
        label={t('review.durationTolerance')}
        hint={t('refactor.tolerance.hint')}
        example={t('refactor.tolerance.example')}
      >
        <PresetToggleGroup value={tolerance} presets={presets} onSelect={setTolerance} />
      </SettingField>
    </Sample>
  )
}

/**
 * The keys are passed on as the alert's variant, so they must be names that the alert knows.
 * Default and info share an icon and differ by variant only.
 */
const ALERTS = {
  default: Info,
  error: CircleAlert,
  info: Info,
  success: CircleCheck,
  warning: TriangleAlert,
}

/**
 * Each variant is drawn with its icon, and all but info get a button, so that alerts with and
 * without an action can be compared. The one after the loop has just a description, with no icon
 * or title. The two progress bars contrast a number with null, and of the badges only the one in
 * progress spins. The variant needs a cast because Object.entries gives its keys as plain strings.
 */
function Messages() {
  const { t } = useTranslation()
  return (
    <Sample title="Alert, StatusBadge, Progress, Collapsible">
      <div className="grid w-full gap-3 lg:grid-cols-2">
        {Object.entries(ALERTS).map(([variant, Icon]) => (
          <Alert key={variant} variant={variant as keyof typeof ALERTS}>
            <Icon />
            <AlertTitle>{t('update.errorTitle')}</AlertTitle>
            <AlertDescription>{t('update.error')}</AlertDescription>
            {variant !== 'info' && (
              <AlertAction>
                <Button size="xs" variant="outline">
                  {t('update.retry')}
                </Button>
              </AlertAction>
            )}
          </Alert>
        ))}
        <Alert>
          <AlertDescription>{t('batchError.unknown')}</AlertDescription>
        </Alert>
      </div>
      <StatusBadge tone="success" icon={<Check />} label={t('tiktok.uploader.status.completed')} />
      <StatusBadge
        tone="progress"
        icon={<LoaderCircle />}
        spinning
        label={t('processing.normalizing')}
      />
      <StatusBadge tone="danger" icon={<X />} label={t('tiktok.uploader.status.failed')} />
      <StatusBadge tone="neutral" icon={<Clock />} label={t('tiktok.uploader.status.cancelled')} />
      <div className="grid w-72 gap-4">
        <Progress value={62} aria-label={t('progress.title')} />
        <Progress value={null} aria-label={t('progress.title')} />
      </div>
      <Collapsible className="w-72 text-sm">
        <CollapsibleTrigger render={<Button variant="ghost" size="sm" />}>
          {t('sceneDetector.advancedSettings')}
        </CollapsibleTrigger>
        <CollapsiblePanel>
          <p className="p-2">{t('refactor.sensitivity.hint')}</p>
        </CollapsiblePanel>
      </Collapsible>
    </Sample>
  )
}
