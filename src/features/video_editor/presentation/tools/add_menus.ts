import { toPersianDigits } from '~/core/utils/number'
import { showZMenuSheet } from '~/design_system/overlays/z_menu_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import type { EngineCapabilities } from '~/zolvane_video_engine/engine_capabilities'
import { limits } from '~/zolvane_video_engine/project/limits'
import IconAccountCircle from '~icons/ic/round-account-circle'
import IconImage from '~icons/ic/round-image'
import IconMic from '~icons/ic/round-mic'
import IconMusicNote from '~icons/ic/round-music-note'
import IconPhotoCamera from '~icons/ic/round-photo-camera'
import IconVoice from '~icons/ic/round-record-voice-over'
import IconStorefront from '~icons/ic/round-storefront'
import IconVideoLibrary from '~icons/ic/round-video-library'
import IconVideocam from '~icons/ic/round-videocam'
import { limitText } from '../../model/number_texts'

const MEDIA_SOURCES = [
  { kind: 'video', source: 'gallery', label: 'ویدیو از گالری', icon: IconVideoLibrary },
  { kind: 'image', source: 'gallery', label: 'عکس از گالری', icon: IconImage },
  { kind: 'video', source: 'camera', label: 'فیلم‌برداری با دوربین', icon: IconVideocam },
  { kind: 'image', source: 'camera', label: 'عکس با دوربین', icon: IconPhotoCamera },
] as const

const AUDIO_SOURCES = [
  { value: 'music', label: 'موسیقی', subtitle: 'با بلندی ۲۵٪ زیر صدای اصلی', icon: IconMusicNote },
  { value: 'voice', label: 'گفتار یا وویس', subtitle: 'با بلندی ۱۰۰٪', icon: IconVoice },
  { value: 'record', label: 'ضبط با میکروفون', subtitle: 'وویس روی ویدیو، همین‌جا ضبط می‌شود', icon: IconMic },
] as const

export function showMediaMenu(nav: Navigator, limit: number, { features }: EngineCapabilities) {
  return showZMenuSheet(nav, {
    title: 'افزودن به خط زمان',
    subtitle: `حداکثر ${toPersianDigits(limits.videos)} ویدیو و ${limitText(limit)} ثانیه`,
    items: MEDIA_SOURCES.map(({ label, icon, ...value }) => ({
      value,
      label,
      icon,
      enabled: value.kind === 'video' || features.has('photos'),
    })),
  })
}

export function showAudioMenu(nav: Navigator, { features }: EngineCapabilities) {
  return showZMenuSheet<(typeof AUDIO_SOURCES)[number]['value']>(nav, {
    title: 'افزودن صدا',
    subtitle: 'صدا از جای نشانگر تا پایان فایل یا ویدیو پخش می‌شود',
    items: AUDIO_SOURCES.filter(({ value }) => value !== 'record' || features.has('voiceRecording')),
  })
}

export function showOverlayMenu(nav: Navigator) {
  return showZMenuSheet(nav, {
    title: 'تصویر روی ویدیو',
    items: [
      { value: 'portrait', label: 'پرترهٔ من', subtitle: 'داخل دایره، گوشهٔ پایین ویدیو', icon: IconAccountCircle },
      { value: 'logo', label: 'لوگوی برند', subtitle: 'از تنظیمات «برند»', icon: IconStorefront },
      { value: 'image', label: 'تصویر از گالری', icon: IconImage },
    ],
  })
}
