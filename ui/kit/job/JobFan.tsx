import { Fan, type FanPose } from '../brand/Fan'

/** The fan stands at the left of its stage, which is moved so that the fan is in the middle. */
export const JobFan = (pose: FanPose) => (
  <div className="fan-stage h-44 w-72 translate-x-[20%]">
    <Fan {...pose} />
  </div>
)
