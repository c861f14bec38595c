/** Offered for the texts on a cover and on a video. */
// biome-ignore format: a table
export const TEXT_EMOJIS = [
  '🏠', '🏡', '🏢', '🔑', '📍', '📱', '💰', '✨', '🔥', '⭐', '✅', '❤️', '👍', '👌', '🙌', '🎉',
  '💎', '🏆', '💯', '🛏️', '🛁', '🚗', '🌳', '☀️', '🌇', '📣', '⚡', '🔔', '👇', '➡️', '😍', '😊',
]
