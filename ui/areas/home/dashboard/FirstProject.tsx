/*
 * Asks for a first project with a title and one large button, which is a link to `/projects` with
 * `create` set in the search. `FirstStep` hands over props through its render function, and they
 * must be spread onto the button.
 */
import { FolderPlus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FirstStep } from '../../../kit/brand/FirstStep'
import { Button } from '../../../kit/controls/Button'
import { Link } from '../../../kit/Link'

/** For who has no project yet. */
export function FirstProject() {
  const { t } = useTranslation()
  return (
    <FirstStep>
      {(button) => (
        <>
          <h2 className="display-title text-3xl">{t('projects.emptyState')}</h2>
          <Button
            size="xl"
            className="mt-6"
            render={<Link to="/projects" search={{ create: true }} />}
            {...button}
          >
            <FolderPlus />
            {t('projects.createNew')}
          </Button>
        </>
      )}
    </FirstStep>
  )
}
