import { ZButton } from '~/design_system/buttons/z_button'
import { ZCard } from '~/design_system/content/z_card'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { useNavigator } from '~/platform/navigation/page'
import IconChair from '~icons/ic/outline-chair'
import IconEqualizer from '~icons/ic/outline-graphic-eq'
import IconMic from '~icons/ic/outline-mic'
import IconPortrait from '~icons/ic/outline-portrait'
import IconVideo from '~icons/ic/outline-videocam'

const inComposer = (tool: string) => ({ action: 'استفاده در پست‌ساز', location: `/post-studio?create=1&tool=${tool}` })

const TOOLS = [
  {
    title: 'پرتره هوش مصنوعی',
    text: 'از عکس‌های مرجع شما یک پرتره حرفه‌ای و یکدست می‌سازد. پرتره را یک‌بار بسازید و در ویدیوهای مختلف استفاده کنید.',
    Icon: IconPortrait,
    action: 'رفتن به صفحه پرتره',
    location: '/ai-portrait',
  },
  {
    title: 'فرنیچر هوشمند',
    text: 'در ساخت یا ویرایش پست، عکس ملک و محدوده چیدمان را انتخاب کنید.',
    Icon: IconChair,
    ...inComposer('furniture'),
  },
  {
    title: 'صدای هوش مصنوعی',
    text: 'رسانه و متن فارسی پست را آماده کنید و صدای مناسب را در همان پست بسازید.',
    Icon: IconEqualizer,
    ...inComposer('ai_voice'),
  },
  {
    title: 'کلون صدا',
    text: 'در پست‌ساز نمونه صدای خود، متن و عکس یا ویدیوی مقصد را انتخاب کنید.',
    Icon: IconMic,
    ...inComposer('voice_clone'),
  },
  {
    title: 'ویدیوی هوش مصنوعی ملک',
    text: 'تا چهار عکس واقعی ملک و یک پرتره انتخاب کنید؛ مجری متن کامل کپشن را می‌خواند.',
    Icon: IconVideo,
    ...inComposer('property_video'),
  },
]

/** This text is the same for every plan: the pages of the tools check the plan themselves. */
const INTRO = (
  <>
    <strong className="block text-foreground text-title-small">از آشنایی تا ساخت محتوا</strong>
    پرتره دارایی ماندگار شماست؛ ابزارهای رسانه را در جریان ساخت پست استفاده کنید.
  </>
)

export function AiToolsScreen() {
  const nav = useNavigator()
  return (
    <ZPageScaffold title="ابزارهای هوش مصنوعی" intro={INTRO} fallback="/more">
      <div className="flex flex-col gap-3 px-4 pt-3 pb-6">
        {TOOLS.map(({ title, text, Icon, action, location }) => (
          <ZCard key={location} className="flex flex-col items-start gap-3">
            <h2 className="flex items-center gap-3 text-title-small">
              <span className="grid size-10 shrink-0 place-items-center rounded-md bg-accent text-accent-foreground">
                <Icon />
              </span>
              {title}
            </h2>
            <p className="text-muted-foreground">{text}</p>
            <ZButton
              label={action}
              variant="outline"
              aria-description={title}
              onPressed={() => void nav.push(location)}
            />
          </ZCard>
        ))}
      </div>
    </ZPageScaffold>
  )
}
