export interface PostChannelOption {
  /** The key in a post's `channels`. */
  readonly id: string
  readonly label: string
  readonly comingSoon: boolean
}

export const postChannelOptions: readonly PostChannelOption[] = [
  { id: 'instagram', label: 'اینستاگرام', comingSoon: true },
  { id: 'telegram', label: 'تلگرام', comingSoon: false },
  { id: 'bale', label: 'بله', comingSoon: false },
  { id: 'website', label: 'پروفایل کاربری', comingSoon: false },
]

const TITLES = new Map([...postChannelOptions.map(({ id, label }) => [id, label] as const), ['divar', 'دیوار']])

export const channelTitles = (keys: readonly string[]): string[] => keys.map(key => TITLES.get(key) ?? key)
