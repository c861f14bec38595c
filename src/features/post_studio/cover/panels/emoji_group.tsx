import { ZPressable } from '~/design_system/buttons/z_pressable'

// biome-ignore format: a table
const EMOJI = [
  '🏠', '🏡', '🏢', '🔑', '📍', '📱', '💰', '✨', '🔥', '⭐', '✅', '❤️', '👍', '👌', '🙌', '🎉',
  '💎', '🏆', '💯', '🛏️', '🛁', '🚗', '🌳', '☀️', '🌇', '📣', '⚡', '🔔', '👇', '➡️', '😍', '😊',
]

export function EmojiGroup({ onPick }: { onPick: (emoji: string) => void }) {
  return (
    <div className="grid grid-cols-[repeat(auto-fill,48px)] justify-between pt-3">
      {EMOJI.map(emoji => (
        <ZPressable
          key={emoji}
          semanticLabel={`افزودن ایموجی ${emoji}`}
          onTap={() => onPick(emoji)}
          className="z-icon-button text-title-large"
        >
          {emoji}
        </ZPressable>
      ))}
    </div>
  )
}
