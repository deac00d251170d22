import { TitleBar } from './frame/TitleBar'
import { ScreenSwitcher } from './startUp/ScreenSwitcher'

/** All that the window shows, from the first check to the signed-in screens. */
export const AppWindow = () => (
  <div className="flex h-full flex-col overflow-hidden">
    <TitleBar />
    <div className="min-h-0 flex-1">
      <ScreenSwitcher />
    </div>
  </div>
)
