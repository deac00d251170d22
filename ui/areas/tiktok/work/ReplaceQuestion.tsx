/*
 * Shows the question held in the `replaceQuestion` atom as a dialog and passes the user's choice
 * to its `answer`: 'replace', 'keepBoth', or null when the dialog is closed. The texts come from a
 * local copy of the last question, while the atom alone decides whether the dialog is open and who
 * gets the answer.
 */
import { useAtom } from '@xstate/store-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { ProjectsContext } from '../../../project/projectsMachine'
import { dropQuestions, replaceQuestion } from '../replaceWaiting'
import type { WaitingVideo } from '../waitingVideos'

/** Asks what becomes of videos that wait for TikTok when an export would replace them. */
export function ReplaceQuestion() {
  const { t } = useTranslation()
  const question = useAtom(replaceQuestion)
  // While the dialog fades out it still shows what was asked.
  const [shown, setShown] = useState(question)
  // Setting state during render makes React render again at once with the new question. Null is
  // not copied, and the comparison keeps this from looping.
  if (question && question !== shown) setShown(question)
  const places = usePlaces(shown?.waiting ?? [])
  // Only the cleanup counts here: `dropQuestions` runs on unmount, and the empty list keeps it
  // from running after other renders.
  useEffect(() => dropQuestions, []) // nobody is signed in any more
  if (!shown) return null

  const [first, ...others] = shown.waiting
  const count = shown.waiting.length
  return (
    <Confirmation
      open={question !== null}
      onOpenChange={() => question?.answer(null)}
      title={t('exportWorkflow.replace.title', { count })}
      description={[
        t('exportWorkflow.replace.waiting', { places: places.join(', ') }),
        t('exportWorkflow.replace.choices'),
      ].join(' ')}
      subject={first && others.length === 0 ? baseName(first.path) : null}
      cancel={t('common.cancel')}
    >
      <Button variant="outline" onClick={() => question?.answer('keepBoth')}>
        {t('exportWorkflow.replace.keepBoth')}
      </Button>
      <Button onClick={() => question?.answer('replace')}>
        {t('exportWorkflow.replace.replace')}
      </Button>
    </Confirmation>
  )
}

/** Such as "3 in the queue", for each place where some of them are. */
function usePlaces(waiting: WaitingVideo[]): string[] {
  const { t } = useTranslation()
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const openId = ProjectsContext.useSelector(({ context }) => context.activeProjectId)
  // Each project comes once, in order of first appearance, and gives up to two texts: three
  // started videos and one draft in the same project yield one for the queue and one for the
  // draft.
  return [...new Set(waiting.map(({ projectId }) => projectId))].flatMap((projectId) =>
    (['inQueue', 'inDraft'] as const).flatMap((where) => {
      const isHere = (video: WaitingVideo) =>
        video.projectId === projectId && video.isDraft === (where === 'inDraft')
      const count = waiting.filter(isHere).length
      if (count === 0) return []
      const place = t(`exportWorkflow.replace.${where}`, { count })
      // A project that isn't in the list has no name, so its place is told without one, as for the
      // open project.
      const name = projects.find(({ id }) => id === projectId)?.name
      return projectId === openId || !name
        ? place
        : t('exportWorkflow.replace.ofProject', { place, name })
    }),
  )
}
