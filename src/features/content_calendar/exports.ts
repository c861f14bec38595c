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
