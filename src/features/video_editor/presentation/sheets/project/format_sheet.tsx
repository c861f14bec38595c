import { toPersianDigits } from '~/core/utils/number'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import type { Navigator } from '~/platform/navigation/navigator'
import type { EditorController } from '../../../model/editor_controller'
import type { EditorDoc } from '../../../model/editor_doc'
import { coverCut, finalFrame, frameAspect, setOutputFormat } from '../../../model/output'
import { EditorStatus } from '../kit/sheet_parts'
import { showToolSheet } from '../kit/tool_sheet'

const FORMATS = [
  { format: 'original', label: 'اصلی', hint: 'بدون برش' },
  { format: 'story', label: '۹:۱۶', hint: 'استوری و ریلز' },
  { format: 'post', label: '۴:۵', hint: 'پست اینستاگرام' },
  { format: 'square', label: '۱:۱', hint: 'مربع' },
  { format: 'landscape', label: '۱۶:۹', hint: 'افقی' },
] as const

export function showFormatSheet(nav: Navigator, editor: EditorController) {
  return showToolSheet(nav, editor, {
    title: 'قاب خروجی',
    select: doc => doc,
    build: doc => {
      const { width, height } = finalFrame(doc)
      return (
        <>
          <div className="flex flex-wrap gap-2">
            {FORMATS.map(({ format, ...texts }) => (
              <FormatOption
                key={format}
                {...texts}
                aspect={frameAspect(doc, format)}
                selected={format === doc.project.outputFormat}
                onTap={() => editor.apply(setOutputFormat(editor.doc, format))}
              />
            ))}
          </div>
          <p className="mt-4 mb-2 flex flex-wrap justify-between gap-x-2 text-label-large">
            اندازهٔ نهایی
            <span dir="ltr">{toPersianDigits(`${width} × ${height}`)}</span>
          </p>
          <EditorStatus>{cutText(doc)}</EditorStatus>
        </>
      )
    },
  })
}

function cutText(doc: EditorDoc): string {
  if (doc.project.outputFormat === 'original') return 'ویدیو با همان شکل کلیپ اول ساخته می‌شود و چیزی بریده نمی‌شود.'
  const cut = Math.round(coverCut(doc) * 100)
  if (cut < 1) return 'شکل ویدیوی شما همین است؛ چیزی بریده نمی‌شود.'
  return `تصویر کادر را پر می‌کند و حدود ${toPersianDigits(cut)}٪ از آن بریده می‌شود؛ پیش‌نمایش همین برش را نشان می‌دهد.`
}

interface FormatOptionProps {
  label: string
  hint: string
  aspect: number
  selected: boolean
  onTap: () => void
}

function FormatOption({ label, hint, aspect, selected, onTap }: FormatOptionProps) {
  return (
    <ZPressable
      onTap={onTap}
      semanticLabel={`${label}، ${hint}`}
      aria-pressed={selected}
      className={cx(
        'flex min-h-24 w-22 flex-col items-center justify-center rounded-md border-2 p-2 text-center transition-colors duration-medium -outline-offset-2',
        selected ? 'border-ring bg-accent text-accent-foreground' : 'border-transparent bg-muted',
      )}
    >
      <span className="mb-1 grid h-9 place-items-center">
        <span
          style={aspect >= 1 ? { width: 28, height: 28 / aspect } : { width: 32 * aspect, height: 32 }}
          className="rounded-[3px] border-2 border-current"
        />
      </span>
      <span className="text-label-large">{label}</span> <span className="text-label-small">{hint}</span>
    </ZPressable>
  )
}
