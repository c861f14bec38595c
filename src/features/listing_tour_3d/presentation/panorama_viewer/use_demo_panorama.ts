import imageUrl from '~/assets/images/tour-demo-panorama.jpg'
import { useController } from '~/platform/state/store'
import { type PanoramaOptions, TourPanoramaController } from './tour_panorama_controller'

/** A viewer's controller for the photo that ships with the app. */
export function useDemoPanorama(options: Pick<PanoramaOptions, 'initialFov' | 'isSplit'>): TourPanoramaController {
  return useController(() => new TourPanoramaController({ imageUrl, startYaw: 0, horizontalCoverage: 360, ...options }))
}
