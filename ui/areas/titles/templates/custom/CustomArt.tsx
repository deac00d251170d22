import { GivenImage, type TemplateArtProps, WholeTitle } from '../overlayTemplate'
import type { CustomImageConfig } from './customConfig'

/** A picture of the user's own. */
export const CustomArt = ({ config, ...frame }: TemplateArtProps<CustomImageConfig>) => (
  <WholeTitle {...frame}>
    {config.image && (
      <GivenImage
        src={config.image}
        style={{
          position: 'absolute',
          left: `${config.xRatio * 100}%`,
          top: `${config.yRatio * 100}%`,
          width: `${config.widthRatio * 100}%`,
          transform: `translate(-50%, -50%) rotate(${config.rotationDeg}deg)`,
          opacity: config.opacity,
        }}
      />
    )}
  </WholeTitle>
)
