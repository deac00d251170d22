import { FolderPlus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Fan } from '../../../kit/brand/Fan'
import { Button } from '../../../kit/controls/Button'
import { Link } from '../../../kit/Link'

/** The first step, for who has no project yet. The fan opens for whoever is about to take it. */
export function FirstProject() {
  const { t } = useTranslation()
  const [isAbout, setAbout] = useState(false)
  return (
    <section className="fan-stage h-72 rounded-2xl border bg-background">
      <Fan open={isAbout ? 1 : 0.35} />
      <div className="fan-words">
        <div className="px-8">
          <h2 className="display-title text-3xl">{t('projects.emptyState')}</h2>
          <Button
            size="xl"
            className="mt-6"
            render={<Link to="/projects" search={{ create: true }} />}
            onPointerEnter={() => setAbout(true)}
            onPointerLeave={() => setAbout(false)}
            onFocus={() => setAbout(true)}
            onBlur={() => setAbout(false)}
          >
            <FolderPlus />
            {t('projects.createNew')}
          </Button>
        </div>
      </div>
    </section>
  )
}
