import { memo } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZSwitch } from '~/design_system/choices/z_switch'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { useProvider } from '~/platform/providers/react'
import IconHouse from '~icons/ic/outline-home'
import IconRobot from '~icons/ic/outline-smart-toy'
import IconAdd from '~icons/ic/round-add'
import IconBolt from '~icons/ic/round-bolt'
import IconMore from '~icons/ic/round-more-vert'
import IconPause from '~icons/ic/round-pause'
import { rulesProvider } from '../../data/leads_lists'
import { BOT_PLATFORMS, InboxRule } from '../../domain/leads_models'
import { CardList } from '../parts/card_list'
import { LeadsToolbar, LockNotice, type TabProps } from '../parts/leads_ui'
import { PlatformTags } from '../parts/platform_marks'
import { useRuleActions } from './use_rule_actions'

const SAMPLE = InboxRule.fromJson({
  keyword: 'کلمهٔ کلیدی',
  reply: 'متن پاسخ خودکاری که برای مشتری فرستاده می‌شود',
  platforms: BOT_PLATFORMS,
})

export function LeadsRules({ onRefresh, writeLock }: TabProps) {
  const { items, saving } = useProvider(rulesProvider, state => state.value) ?? {}
  const canWrite = writeLock === null
  const { edit, toggle, showMenu } = useRuleActions(canWrite)

  const head = (
    <>
      <LockNotice text={writeLock} />
      <LeadsToolbar caption={items && `${toPersianDigits(items.length)} قانون`}>
        <ZButton label="قانون جدید" icon={IconAdd} onPressed={canWrite ? () => edit(null) : null} testId="new-rule" />
      </LeadsToolbar>
    </>
  )
  const empty = (
    <ZEmptyState
      icon={IconRobot}
      title="هنوز قانونی نساخته‌اید"
      message="با دریافت کلمه‌ی کلیدی، پاسخ خودکار برای مشتری ارسال و گفتگو به سرنخ تبدیل می‌شود. اولین قانون را با دکمهٔ «قانون جدید» بسازید."
    />
  )

  return (
    <CardList
      {...{ items, onRefresh, head, empty }}
      list={rulesProvider}
      failure={{ title: 'قانون‌ها دریافت نشد', lead: 'به‌روزرسانی قانون‌ها انجام نشد. ' }}
      samples={[SAMPLE, SAMPLE, SAMPLE]}
    >
      {rule => (
        <RuleCard
          rule={rule}
          onEdit={canWrite ? edit : null}
          onToggle={canWrite && !saving?.includes(rule.id) ? toggle : null}
          onMenu={showMenu}
        />
      )}
    </CardList>
  )
}

interface RuleCardProps {
  rule: InboxRule
  onEdit: ((rule: InboxRule) => void) | null
  onToggle: ((rule: InboxRule) => void) | null
  onMenu: (rule: InboxRule) => void
}

const RuleCard = memo(function RuleCard({ rule, onEdit, onToggle, onMenu }: RuleCardProps) {
  const { id, keyword, reply, enabled, listingTitle } = rule
  return (
    <ZCard
      role="article"
      aria-label={keyword}
      onTap={onEdit && (() => onEdit(rule))}
      padding="ps-4 pe-1 py-3"
      testId={`rule-card-${id}`}
    >
      <div className="flex items-center">
        <div className="me-2 min-w-0 flex-1">
          <ZWrittenLine text={keyword} isSaid={onEdit !== null} className="line-clamp-2 text-title-small" />
        </div>
        <ZSwitch
          value={enabled}
          onChanged={onToggle && (() => onToggle(rule))}
          semanticLabel={`فعال‌بودن قانون ${keyword}`}
          testId={`rule-toggle:${id}`}
        />
        <ZIconButton
          icon={IconMore}
          tooltip={`گزینه‌های قانون ${keyword}`}
          onPressed={() => onMenu(rule)}
          className="text-muted-foreground"
          testId={`rule-menu:${id}`}
        />
      </div>
      <div className="pe-3">
        <ZWrittenLine
          text={reply}
          className={cx('line-clamp-3 whitespace-pre-line', !enabled && 'text-muted-foreground')}
        />
        <div className="mt-2 flex flex-wrap gap-1">
          {!enabled && <ZBadge label="غیرفعال" tone="warning" icon={IconPause} />}
          <PlatformTags platforms={rule.platforms} />
          {listingTitle && <ZBadge label={listingTitle} icon={IconHouse} />}
          <ZBadge label={`${toPersianDigits(rule.matchCount)} بار استفاده`} icon={IconBolt} />
        </div>
      </div>
    </ZCard>
  )
})
