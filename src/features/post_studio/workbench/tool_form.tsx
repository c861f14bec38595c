import { DECOR_STYLES } from '~/core/ai_tools/decor_styles'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZSegmented } from '~/design_system/choices/z_segmented'
import { ZSection } from '~/design_system/content/z_section'
import { ZTextField } from '~/design_system/fields/z_text_field'
import IconLayers from '~icons/ic/outline-layers'
import IconUpload from '~icons/ic/outline-upload-file'
import { availableMedia, MAX_NARRATION_LENGTH, narrationOf } from '../domain/post_ai_draft'
import type { FormProps } from './form_parts'
import { MediaChoice } from './media_choice'
import type { Attachment } from './post_ai_media'
import { PresenterCard } from './presenter_card'
import { DoneNote } from './run_card'

const SLIDE_OPTIONS = [
  { value: false, label: 'روی یک رسانه' },
  { value: true, label: 'اسلاید عکس‌ها' },
]
const PRESENTER_OPTIONS = [
  { value: true, label: 'با مجری' },
  { value: false, label: 'بدون مجری' },
]

const UPLOADS = {
  maskUrl: {
    icon: IconLayers,
    add: 'افزودن ماسک اختیاری',
    change: 'تغییر ماسک',
    done: 'محل قرارگیری وسایل انتخاب شد.',
    remove: 'حذف ماسک',
  },
  referenceUrl: {
    icon: IconUpload,
    add: 'بارگذاری نمونهٔ صدا',
    change: 'تغییر نمونهٔ صدا',
    done: 'نمونه صدا آپلود شد.',
    remove: 'حذف نمونه',
  },
}

export function ToolForm(form: FormProps) {
  if (form.draft.kind === 'furniture') return <FurnitureForm {...form} />
  return form.draft.kind === 'property_video' ? <PropertyVideoForm {...form} /> : <VoiceForm {...form} />
}

function FurnitureForm(form: FormProps) {
  const { bench, draft, isEnabled } = form
  return (
    <>
      <ZSection variant="boxed" title="عکس فضای خالی" subtitle="عکسی را که می‌خواهید چیدمان شود انتخاب کنید.">
        <MediaChoice {...form} />
      </ZSection>
      <ZSection variant="boxed" title="سبک چیدمان">
        <ZSegmented
          options={DECOR_STYLES}
          value={draft.style}
          onChanged={isEnabled ? style => bench.edit({ style }) : null}
        />
      </ZSection>
      <ZSection variant="boxed" title="محل قرارگیری وسایل (اختیاری)">
        <p className="text-body-small">
          برای نتیجهٔ دقیق‌تر، یک PNG هم‌اندازهٔ عکس بارگذاری کنید؛ ناحیهٔ شفاف محل چیدمان است. اگر انتخاب نکنید، سیستم فقط
          ناحیهٔ مرکزی کف را به‌صورت خودکار قابل‌ویرایش می‌کند.
        </p>
        <Upload {...form} what="maskUrl" />
      </ZSection>
    </>
  )
}

function VoiceForm(form: FormProps) {
  const { bench, draft, post, isEnabled } = form
  const count = availableMedia(draft, post.media).length
  return (
    <>
      <ZSection variant="boxed" title="نحوهٔ ساخت ویدیو">
        <ZSegmented
          options={SLIDE_OPTIONS}
          value={draft.hasSlides}
          onChanged={isEnabled ? hasSlides => bench.edit({ hasSlides, picked: null }) : null}
        />
        <p className="mt-2 mb-3 text-body-small">
          {draft.hasSlides
            ? `${toPersianDigits(count)} عکس به ترتیب رسانه‌های پست نمایش داده می‌شود و گفتار کامل روی ویدیوی ساخته‌شده قرار می‌گیرد. عکس‌ها تغییر دکور یا بازسازی نمی‌شوند.`
            : 'گویندگی روی یک عکس یا ویدیو'}
        </p>
        <MediaChoice {...form} />
        {!draft.hasSlides && count > 1 && (
          <p className="mt-2 text-body-small">صدا فقط روی همین فایل اعمال می‌شود؛ بقیهٔ رسانه‌ها بدون تغییر می‌مانند.</p>
        )}
      </ZSection>
      <ZSection variant="boxed" title="متن گویندگی">
        <ZTextField
          kind="multiline"
          hint="متن عنوان و کپشن پست"
          value={narrationOf(draft, post)}
          onChanged={text => bench.edit({ text })}
          maxLength={MAX_NARRATION_LENGTH}
          enabled={isEnabled}
        />
      </ZSection>
      {draft.kind === 'voice_clone' && <VoiceSample {...form} />}
    </>
  )
}

function VoiceSample(form: FormProps) {
  return (
    <ZSection variant="boxed" title="نمونهٔ صدا">
      <p className="text-body-small">فقط نمونهٔ صدایی را استفاده کنید که اجازهٔ استفاده از آن را دارید.</p>
      <p className="mt-2 text-body-small">فرمت‌های MP3، WAV، M4A و OGG پشتیبانی می‌شوند.</p>
      <div className="mt-3 flex flex-col gap-1 rounded-md border bg-surface-subtle p-3">
        <h3 className="text-title-small">برای نمونهٔ صدا چه بگویم؟</h3>
        <p className="text-body-small">
          حدود ۲۰ تا ۳۰ ثانیه، با صدای طبیعی خودتان، در محیط ساکت و بدون موسیقی بخوانید:
        </p>
        <p className="text-body-medium">
          «سلام، من مشاور املاک شما هستم. امروز دربارهٔ شرایط بازدید از یک ملک صحبت می‌کنم. لطفاً اگر اطلاعات بیشتری نیاز
          دارید، با من تماس بگیرید. زمان مناسب خود را اعلام کنید تا برای بازدید هماهنگ کنیم.»
        </p>
      </div>
      <Upload {...form} what="referenceUrl" />
    </ZSection>
  )
}

function PropertyVideoForm(form: FormProps) {
  const { bench, draft, isEnabled } = form
  return (
    <>
      <ZSection variant="boxed" title="شیوهٔ معرفی ملک">
        <ZSegmented
          options={PRESENTER_OPTIONS}
          value={draft.hasPresenter}
          onChanged={isEnabled ? hasPresenter => bench.edit({ hasPresenter }) : null}
        />
        <p className="mt-2 text-body-small">
          {draft.hasPresenter
            ? 'مجری داخل پرتره، متن کامل کپشن را به فارسی می‌خواند. اعتبار نمایش‌داده‌شده هزینهٔ گویندگی و ساخت ویدیوی مجری را با هم در بر می‌گیرد.'
            : 'بدون مجری، با گویندگی کپشن: صدای فارسی متن کامل کپشن را روی ویدیو می‌خواند. مدت گویندگی با طول کپشن تعیین می‌شود.'}
        </p>
      </ZSection>
      <ZSection
        variant="boxed"
        title="عکس‌های ملک برای تور (حداکثر ۴ عکس)"
        subtitle="عکس‌ها بدون بازسازی صحنه به ترتیب نمایش داده می‌شوند."
      >
        <MediaChoice {...form} />
      </ZSection>
      {draft.hasPresenter && <PresenterCard {...form} />}
    </>
  )
}

function Upload({ bench, draft, isEnabled, what }: FormProps & { what: Attachment }) {
  const { icon, add, change, done, remove } = UPLOADS[what]
  return (
    <>
      <ZButton
        label={draft[what] ? change : add}
        icon={icon}
        variant="outline"
        expand
        onPressed={isEnabled ? () => bench.upload(what) : null}
        className="mt-3"
      />
      {draft[what] && (
        <div className="mt-1 flex items-center gap-2">
          <DoneNote text={done} />
          <ZTextButton label={remove} onPressed={isEnabled ? () => bench.edit({ [what]: null }) : null} />
        </div>
      )}
    </>
  )
}
