import { account } from '../areas/account/area'
import { affiliate } from '../areas/affiliate/area'
import { downloader } from '../areas/downloader/area'
import { drive } from '../areas/drive/area'
import { editor } from '../areas/editor/area'
import { home } from '../areas/home/area'
import { notifications } from '../areas/notifications/area'
import { projects } from '../areas/projects/area'
import { referrals } from '../areas/referrals/area'
import { scenes } from '../areas/scenes/area'
import { tiktok } from '../areas/tiktok/area'
import { titles } from '../areas/titles/area'
import { videos } from '../areas/videos/area'
import { voice } from '../areas/voice/area'
import { type Area, toolsOf } from '../project/area'

/** All areas of the application; their tools are declared in this order. */
export const AREAS: readonly Area[] = [
  videos,
  titles,
  tiktok,
  downloader,
  voice,
  scenes,
  editor,
  home,
  projects,
  notifications,
  drive,
  referrals,
  affiliate,
  account,
]

/** What the areas do in every open project. */
export const PROJECT_WORKS = AREAS.flatMap(({ work }) => work ?? [])

/** The tools of a project, in the order in which every list shows them. */
export const PROJECT_TOOLS = toolsOf(AREAS)
