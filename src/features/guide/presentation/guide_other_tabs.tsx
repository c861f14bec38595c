import { useState } from 'react'
import { supportPhoneText, supportPhoneUri } from '~/core/config/support_contact'
import { isolateLtr } from '~/core/utils/bidi'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZCard } from '~/design_system/content/z_card'
import { launcher } from '~/platform/device/launcher'
import IconPhone from '~icons/ic/outline-call'
import IconRocket from '~icons/ic/outline-rocket-launch'
import IconSupport from '~icons/ic/outline-support-agent'
import IconHelp from '~icons/ic/round-help-outline'
import { quickStartSteps } from '../domain/content/quick_start_steps'
import type { FaqItem, GuideConcept } from '../domain/panel_guide_models'
import { GuideAccordion } from './guide_accordion'
import { GuideCheckLines, GuideEmptySearch, GuideGoLink, GuideIconTile, GuideSectionTitle, PROSE } from './guide_ui'

export function GuideConceptsTab({ concepts, onClear }: { concepts: readonly GuideConcept[]; onClear: () => void }) {
  if (concepts.length === 0) {
    return <GuideEmptySearch message="با کلمه‌ی کوتاه‌تری جست‌وجو کنید یا تب امکانات را ببینید." onClear={onClear} />
  }
  return (
    <div className="flex flex-col gap-3">
      {concepts.map(({ title, icon, lead, points }) => (
        <ZCard key={title} className="flex flex-col gap-3">
          <h2 className="flex items-center gap-3 text-title-small">
            <GuideIconTile icon={icon} testId="guide-concept-icon" />
            {title}
          </h2>
          <p className={PROSE}>{lead}</p>
          <GuideCheckLines texts={points} />
        </ZCard>
      ))}
    </div>
  )
}

export function GuideFaqTab({ items, onClear }: { items: readonly FaqItem[]; onClear: () => void }) {
  const [openQuestion, setOpenQuestion] = useState<string | null>(null)
  return (
    <div className="flex flex-col gap-5">
      {items.length === 0 ? (
        <GuideEmptySearch
          title="پرسشی با این عبارت نیست"
          message="تب امکانات را ببینید یا با پشتیبانی تماس بگیرید."
          icon={IconHelp}
          onClear={onClear}
        />
      ) : (
        <section>
          <GuideSectionTitle title="پرسش‌های پرتکرار" icon={IconHelp} />
          <ZCard padding="p-0" className="mt-3 divide-y">
            {items.map(({ category, question, answer }, index) => (
              <GuideAccordion
                key={question}
                testId={question}
                isOpen={question === openQuestion}
                onToggle={() => setOpenQuestion(question === openQuestion ? null : question)}
                header={
                  <span className="flex min-w-0 flex-1 flex-col gap-0.5">
                    <span className="text-title-small">{question}</span>
                    <span
                      aria-hidden
                      data-testid={`guide-faq-category-${index}`}
                      className="text-label-medium text-muted-foreground"
                    >
                      {category}
                    </span>
                  </span>
                }
              >
                <p className="text-muted-foreground leading-[1.8]">{answer}</p>
              </GuideAccordion>
            ))}
          </ZCard>
        </section>
      )}
      {supportPhoneUri && <SupportCard />}
    </div>
  )
}

function SupportCard() {
  return (
    <ZCard>
      <GuideSectionTitle
        title="جوابتان را پیدا نکردید؟"
        subtitle="با پشتیبانی زولِوان تماس بگیرید — شنبه تا چهارشنبه، ۹ تا ۱۷."
        icon={IconSupport}
      />
      <ZButton
        label={isolateLtr(supportPhoneText)}
        icon={IconPhone}
        size="lg"
        expand
        className="mt-3"
        onPressed={() => launcher.open(supportPhoneUri)}
      />
    </ZCard>
  )
}

export function GuideQuickStartTab() {
  return (
    <ZCard padding="p-0" className="divide-y">
      <div className="p-4">
        <GuideSectionTitle
          title="چهار قدم اول"
          subtitle="به همین ترتیب جلو بروید؛ هر قدم به قدم بعدی وابسته است."
          icon={IconRocket}
        />
      </div>
      {quickStartSteps.map(({ title, text, href, icon }) => (
        <div key={href} className="flex gap-3 p-4">
          <GuideIconTile icon={icon} testId="guide-step-icon" />
          <div className="flex min-w-0 flex-1 flex-col gap-2">
            <h3 className="text-title-small">{title}</h3>
            <p className={PROSE}>{text}</p>
            <GuideGoLink label="شروع" href={href} />
          </div>
        </div>
      ))}
    </ZCard>
  )
}
