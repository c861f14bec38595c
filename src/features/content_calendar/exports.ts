export { calendarProvider, postStatusChangesProvider } from './data/calendar_controller'
export { POST_STATUSES } from './domain/calendar_view_model'
export {
  imageMedia,
  liesAhead,
  POSTS_PATH,
  PostMedia,
  PostStatus,
  postPath,
  ScheduledPost,
  videoMedia,
} from './domain/content_models'
export { PostThumb } from './presentation/post_thumb'
