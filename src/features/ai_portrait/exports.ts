export {
  aiToolCatalogProvider,
  type PortraitApi,
  portraitApiProvider,
  portraitGalleryProvider,
} from './data/portrait_api'
export {
  type AiTool,
  findTool,
  isJobActive,
  isToolUsable,
  type Portrait,
  type PortraitJob,
  toolRefusal,
} from './domain/portrait_models'
