// Import this file on demand: it brings the whole editor.
export { openPostVideoEditor } from './presentation/page/post_video_editor'
