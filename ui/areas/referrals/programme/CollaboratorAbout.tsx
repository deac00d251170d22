/*
 * Lists what the programme offers, each point with an icon, a title and a text from the
 * translations.
 */
import { Link, Percent, Users } from 'lucide-react'
import { useTranslation } from 'react-i18next'

/**
 * The topic is part of the translation keys: 'downline' leads to
 * collaborator.apply.about.downline.title and its body. With "as const" the topics stay literal
 * types, from which those keys are built.
 */
const POINTS = [
  ['commission', Percent],
  ['downline', Users],
  ['attribution', Link],
] as const

/** What the programme offers. */
export function CollaboratorAbout() {
  const { t } = useTranslation()
  return (
    <ul className="grid gap-4">
      {POINTS.map(([topic, Icon]) => (
        <li key={topic} className="flex gap-3 text-sm">
          <span className="flex size-8 shrink-0 items-center justify-center rounded-full border">
            <Icon aria-hidden className="size-4" />
          </span>
          <div className="grid gap-0.5">
            <h3 className="font-medium">{t(`collaborator.apply.about.${topic}.title`)}</h3>
            <p className="text-muted-foreground">{t(`collaborator.apply.about.${topic}.body`)}</p>
          </div>
        </li>
      ))}
    </ul>
  )
}
