import { characters } from '~/core/utils/characters'
import { cx } from '../cx'
import { FadingImage } from './fading_image'

export interface ZAvatarProps {
  name: string
  imageUrl?: string | null | undefined
  size?: number | undefined
  className?: string | undefined
  testId?: string | undefined
}

/** Hidden from screen readers: the name stands beside it. */
export function ZAvatar({ name, imageUrl, size = 40, className, testId }: ZAvatarProps) {
  return (
    <span
      aria-hidden="true"
      data-testid={testId}
      style={{ width: size, height: size, fontSize: 0.34 * size }}
      className={cx(
        'relative grid shrink-0 select-none place-items-center overflow-clip rounded-full bg-accent text-accent-foreground text-title-small',
        className,
      )}
    >
      {ZAvatar.initials(name)}
      {imageUrl && <FadingImage src={imageUrl} loading="lazy" className="absolute inset-0 bg-accent object-cover" />}
    </span>
  )
}

/** One letter alone: two side by side read as a word, and with common names as an insult. */
ZAvatar.initials = (name: string): string => {
  const signs = characters(name.trim())
  // A messenger's name begins with "@".
  return (signs.find(sign => !/^\p{P}/u.test(sign)) ?? signs[0] ?? '؟').toUpperCase()
}
