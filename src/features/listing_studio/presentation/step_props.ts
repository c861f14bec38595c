import type { ListingStudioController } from './listing_studio_controller'

export interface StepProps {
  studio: ListingStudioController
  isEditable: boolean
}
