import { LeaveGuard } from '../project/LeaveGuard'
import { FramePart } from './frame/FramePart'
import { TitleBar } from './frame/TitleBar'
import { ErrorBoundary } from './startUp/ErrorBoundary'
import { ScreenSwitcher } from './startUp/ScreenSwitcher'
import { UpdateDialogHost } from './update/UpdateDialogHost'

/** All that the window shows, from the first check to the signed-in screens. */
export const AppWindow = () => (
  <div className="flex h-full flex-col overflow-hidden">
    <FramePart>
      <TitleBar />
    </FramePart>
    <div className="min-h-0 flex-1">
      <ErrorBoundary>
        <ScreenSwitcher />
      </ErrorBoundary>
    </div>
    <FramePart>
      <UpdateDialogHost />
    </FramePart>
    <FramePart>
      <LeaveGuard />
    </FramePart>
  </div>
)
