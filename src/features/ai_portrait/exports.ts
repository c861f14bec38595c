export {
  aiToolCatalogProvider,
  portraitApiProvider,
  portraitGalleryProvider,
} from './data/portrait_api'
export { DECOR_STYLES, type DecorStyle } from './domain/decor_styles'
export {
  type AiTool,
  findTool,
  isJobActive,
  isToolUsable,
  JOB_POLL_MS,
  type PortraitJob,
  type PortraitJobStatus,
  toolRefusal,
} from './domain/portrait_models'
