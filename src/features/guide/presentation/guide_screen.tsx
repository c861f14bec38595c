import { useState } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZPinnedTabs } from '~/design_system/choices/z_pinned_tabs'
import { type ZTabItem, ZTabStrip } from '~/design_system/choices/z_tab_strip'
import { ZSearchField } from '~/design_system/fields/z_search_field'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { ZMotion } from '~/design_system/theme/z_motion'
import { useDisplay } from '~/platform/device/display'
import { useSpoken } from '~/platform/device/speech'
import { filterConcepts, filterFaq, filterGuidePages } from '../domain/panel_guide'
import { GuideConceptsTab, GuideFaqTab, GuideQuickStartTab } from './guide_other_tabs'
import { GuidePagesTab } from './guide_pages_tab'
import { PROSE } from './guide_ui'

type GuideTab = 'pages' | 'concepts' | 'faq' | 'start'

function tabItem(id: GuideTab, label: string, found?: readonly unknown[]): ZTabItem<GuideTab> {
  return { id, label, badge: found && toPersianDigits(found.length), testId: `guide-tab-${id}` }
}

export function GuideScreen() {
  const [query, setQuery] = useState('')
  const [tab, setTab] = useState<GuideTab>('pages')
  const stripHeight = useDisplay(ZTabStrip.extentOf)
  const pages = filterGuidePages(query)
  const concepts = filterConcepts(query)
  const questions = filterFaq(query)
  const isSearching = query.trim() !== ''
  const found = { pages, concepts, faq: questions, start: [] }[tab].length
  useSpoken(isSearching && found > 0 ? `${toPersianDigits(found)} نتیجه` : null)
  const clearSearch = () => setQuery('')

  return (
    <ZPageScaffold title="راهنمای پنل و سوالات متداول" fallback="/more">
      <div className="px-4 pt-3 pb-2">
        <p data-testid="guide-description" className={`mb-3 ${PROSE}`}>
          هر بخش پنل چه کار می‌کند، از کجا شروع کنید و پاسخ پرسش‌هایی که بیشتر از همه پرسیده می‌شوند.
        </p>
        <ZSearchField
          value={query}
          onChanged={setQuery}
          hint="دنبال چه چیزی می‌گردید؟ مثلاً «انتشار» یا «اعتبار»"
          clearLabel="پاک‌کردن جست‌وجو"
          testId="guide-search"
        />
      </div>
      <ZPinnedTabs
        items={[
          tabItem('pages', 'امکانات', pages),
          tabItem('concepts', 'مفاهیم', concepts),
          tabItem('faq', 'پرسش‌ها', questions),
          tabItem('start', 'شروع سریع'),
        ]}
        selected={tab}
        onChanged={setTab}
        tabPadding={8}
        height={stripHeight}
        testId="guide-tabs"
      >
        <div className="px-4 pt-4 pb-5">
          <ZCrossFade contentKey={tab} durationMs={ZMotion.mediumMs}>
            {tab === 'pages' && (
              <GuidePagesTab key={String(isSearching)} pages={pages} isSearching={isSearching} onClear={clearSearch} />
            )}
            {tab === 'concepts' && <GuideConceptsTab concepts={concepts} onClear={clearSearch} />}
            {tab === 'faq' && <GuideFaqTab items={questions} onClear={clearSearch} />}
            {tab === 'start' && <GuideQuickStartTab />}
          </ZCrossFade>
        </div>
      </ZPinnedTabs>
    </ZPageScaffold>
  )
}
