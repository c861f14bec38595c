import { type AiTool, findTool, isToolUsable, toolRefusal } from '~/core/ai_tools/ai_tools_models'
import type { AsyncValue } from '~/platform/providers/container'
import { STUDIO_TOOLS, type StudioSelection } from './studio_selection'

interface Circumstances {
  isWritable: boolean
  catalog: AsyncValue<readonly AiTool[]>
  hasActiveJob: boolean
}

/** Why no request can be made now; null when one can. */
export function studioReason(
  { kind, listing, photos }: StudioSelection,
  { isWritable, catalog, hasActiveJob }: Circumstances,
): string | null {
  const { title, isVideo } = STUDIO_TOOLS[kind]
  if (!isWritable) return 'برای ثبت درخواست، پلن فعال لازم است.'
  if (!catalog.value) {
    return catalog.isLoading ? 'در حال بررسی دسترسی ابزار…' : 'وضعیت ابزارها دریافت نشد؛ دوباره تلاش کنید.'
  }
  const tool = findTool(catalog.value, kind)
  if (!tool) return `${title} در ابزارهای فعلی حساب شما نیست.`
  if (!isToolUsable(tool)) return toolRefusal(tool) ?? `${title} فعلاً در دسترس نیست.`
  if (hasActiveJob) return 'تا پایان پردازش فعلی، درخواست تازه ثبت نمی‌شود.'
  if (!listing) return 'ابتدا یک فایل انتخاب کنید.'
  if (photos.length === 0) return isVideo ? 'حداقل یک عکس را انتخاب کنید.' : 'یک عکس را انتخاب کنید.'
  return null
}
