import { useMutation } from '@tanstack/react-query'
import { MonitorSmartphone } from 'lucide-react'
import { useEffect } from 'react'
import { Button } from '../../kit/controls/Button'
import { useOpenProject } from '../activeProject'
import { hideFailure, replaceTheirs, takeTheirs } from '../backgroundSaves'
import { mayEndWork } from '../mayEndWork'
import { useProjectTexts } from './projectTexts'
import { StatusCard } from './StatusCard'

interface ContestedProjectProps {
  name: string
  /** With what is in its folder now. */
  onOpenAgain(): void
}

/** Another computer has changed the project while it was open here, and the user goes on with one of both. */
export function ContestedProject({ name, onOpenAgain }: ContestedProjectProps) {
  const { dir } = useOpenProject()
  const texts = useProjectTexts()
  useEffect(() => hideFailure(), [])
  const keep = useMutation({ mutationFn: () => replaceTheirs(dir) })
  async function openTheirs() {
    if (!(await mayEndWork('openAgain'))) return
    onOpenAgain()
    takeTheirs(dir) // by now nothing here changes it any more
  }
  return (
    <StatusCard
      icon={<MonitorSmartphone className="text-warning" />}
      title={texts.contested(name)}
      message={texts.contestedWhy}
      actions={
        <>
          <Button variant="outline" loading={keep.isPending} onClick={() => keep.mutate()}>
            {texts.keepOurs}
          </Button>
          <Button disabled={keep.isPending} onClick={openTheirs}>
            {texts.openTheirs}
          </Button>
        </>
      }
    >
      <p className="text-balance text-sm">{texts.theirsKeptBeside}</p>
      {keep.isError && (
        <p role="alert" className="text-balance text-destructive-foreground text-sm">
          {texts.folderOutOfReach}
        </p>
      )}
    </StatusCard>
  )
}
