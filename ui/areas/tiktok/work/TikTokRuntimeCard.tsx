/*
 * Picks one of three cards by the kind of the runtime state: a spinner while it is being checked,
 * an error with a way to check again, or an offer to install. It keeps no state of its own; the
 * buttons only call `onInstall` and `onRecheck`, and the card changes once the parent passes
 * another state.
 */
import { Globe, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import {
  Empty,
  EmptyContent,
  EmptyDescription,
  EmptyHeader,
  EmptyMedia,
  EmptyTitle,
} from '../../../kit/content/Empty'
import { Button } from '../../../kit/controls/Button'
import { Card } from '../../../kit/controls/Card'
import { Spinner } from '../../../kit/controls/Spinner'
import type { TikTokRuntimeState } from './tiktokRuntime'

interface TikTokRuntimeCardProps {
  state: TikTokRuntimeState
  onInstall(): void
  onRecheck(): void
}

/** Stands in place of a TikTok screen while there is no browser that it could use. */
export function TikTokRuntimeCard({ state, onInstall, onRecheck }: TikTokRuntimeCardProps) {
  const { t } = useTranslation()
  // Shared by the failed card and the install offer; while loading there is no button, as a check
  // is already running.
  const recheck = (
    <Button variant="outline" onClick={onRecheck}>
      {t('tiktok.runtime.recheck')}
    </Button>
  )
  switch (state.kind) {
    case 'loading':
      return (
        <Card role="status" className="flex-row items-center justify-center gap-2 p-12 text-sm">
          <Spinner />
          {t('tiktok.runtime.checking')}
        </Card>
      )
    case 'failed':
      return (
        <Message
          icon={<TriangleAlert className="size-8 text-destructive" />}
          title={t('tiktok.runtime.failedTitle')}
          text={t('tiktok.runtime.failed')}
        >
          {recheck}
        </Message>
      )
    // Every other kind ends up here, 'ready' too, so the parent must not render this card once the
    // runtime is ready.
    default:
      return (
        <Message
          icon={<Globe className="size-8 text-muted-foreground" />}
          title={t('tiktok.runtime.title')}
          text={t('tiktok.runtime.body')}
        >
          <Button onClick={onInstall}>{t('tiktok.runtime.install')}</Button>
          {recheck}
        </Message>
      )
  }
}

interface MessageProps {
  icon: ReactNode
  title: string
  text: string
  children: ReactNode
}

/**
 * The common layout of the failed card and the install offer, with their buttons as children in
 * one row.
 */
const Message = ({ icon, title, text, children }: MessageProps) => (
  <Card>
    <Empty>
      <EmptyHeader>
        <EmptyMedia>{icon}</EmptyMedia>
        <EmptyTitle>{title}</EmptyTitle>
        <EmptyDescription>{text}</EmptyDescription>
      </EmptyHeader>
      <EmptyContent className="flex-row justify-center">{children}</EmptyContent>
    </Empty>
  </Card>
)
