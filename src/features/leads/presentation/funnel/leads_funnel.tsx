import { useState } from 'react'
import { actionableMessage } from '~/core/network/api_error'
import { accountToast } from '~/core/session/account_toast'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ChipRow } from '~/design_system/choices/chip_row'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZSearchField } from '~/design_system/fields/z_search_field'
import { useModal } from '~/design_system/overlays/use_modal'
import { showZOptionSheet } from '~/design_system/overlays/z_option_sheet'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconFunnel from '~icons/ic/outline-filter-alt'
import IconFilterOff from '~icons/ic/outline-filter-alt-off'
import IconSearchOff from '~icons/ic/round-search-off'
import { funnelProvider } from '../../data/leads_lists'
import { type FunnelFilter, visibleLeads } from '../../domain/funnel_rules'
import { FunnelLead, LEAD_STAGES, STAGE_LABELS } from '../../domain/leads_models'
import { CardList } from '../parts/card_list'
import { LeadsTextAction, LeadsToolbar, LockNotice, type TabProps } from '../parts/leads_ui'
import { useCanSave } from '../parts/use_can_save'
import { LeadCard } from './lead_card'

const NO_FILTER: FunnelFilter = { search: '', stage: null }

const SAMPLE = FunnelLead.fromJson({
  full_name: 'نام و نام خانوادگی',
  phone: '09120000000',
  stage: 'connected',
  source: 'landing',
  intent: 'خرید',
  location: 'تهران',
})

export function LeadsFunnel({ onRefresh, writeLock }: TabProps) {
  const { items: leads, saving } = useProvider(funnelProvider, state => state.value) ?? {}
  const [filter, setFilter] = useState(NO_FILTER)
  const chooseStage = useChooseStage()
  const items = leads && visibleLeads(leads, filter)
  const isFiltered = filter.stage !== null || filter.search.trim() !== ''
  const clearFilter = () => setFilter(NO_FILTER)

  const head = (
    <>
      <LockNotice text={writeLock} />
      <ZSearchField
        hint="جست‌وجوی نام، شماره، شهر یا موضوع"
        value={filter.search}
        onChanged={search => setFilter({ ...filter, search })}
        testId="lead-search"
      />
      <div>
        <ChipRow className="-mx-4 px-4">
          {[null, ...LEAD_STAGES].map(stage => {
            const count = leads?.filter(lead => stage === null || lead.stage === stage).length ?? 0
            return (
              <ZChip
                key={stage}
                label={`${stage ? STAGE_LABELS[stage] : 'همه'} (${toPersianDigits(count)})`}
                selected={stage === filter.stage}
                onSelected={() => setFilter({ ...filter, stage })}
                testId={`stage-${stage ?? 'all'}`}
              />
            )
          })}
        </ChipRow>
        <LeadsToolbar caption={items && `${toPersianDigits(items.length)} سرنخ`}>
          {isFiltered && (
            <LeadsTextAction
              icon={IconFilterOff}
              label="پاک کردن فیلتر"
              onTap={clearFilter}
              testId="clear-lead-filters"
            />
          )}
        </LeadsToolbar>
      </div>
    </>
  )
  const empty = isFiltered ? (
    <ZEmptyState
      icon={IconSearchOff}
      title="سرنخی پیدا نشد"
      message="عبارت دیگری بنویسید یا مرحلهٔ دیگری را انتخاب کنید."
      action={<ZButton label="پاک کردن فیلتر" variant="outline" onPressed={clearFilter} />}
    />
  ) : (
    <ZEmptyState
      icon={IconFunnel}
      title="هنوز سرنخی ندارید"
      message="فرم سایت و پیام‌های واجد شرایط، سرنخ‌های شما را اینجا می‌سازند."
    />
  )

  return (
    <CardList
      {...{ items, onRefresh, head, empty }}
      list={funnelProvider}
      failure={{ title: 'سرنخ‌ها دریافت نشد', lead: 'به‌روزرسانی سرنخ‌ها انجام نشد. ' }}
      samples={[SAMPLE, SAMPLE, SAMPLE, SAMPLE]}
    >
      {lead => (
        <LeadCard
          lead={lead}
          isMoving={saving?.includes(lead.id) ?? false}
          onChooseStage={writeLock === null ? chooseStage : null}
        />
      )}
    </CardList>
  )
}

function useChooseStage() {
  const container = useContainer()
  const showModal = useModal()
  const canSave = useCanSave('funnel')
  return async (lead: FunnelLead) => {
    const { id, fullName, stage: selected } = lead
    const stage = await showModal(`lead-stage:${id}`, nav =>
      showZOptionSheet(nav, {
        title: 'مرحلهٔ سرنخ',
        subtitle: fullName,
        options: LEAD_STAGES.map(value => ({ value, label: STAGE_LABELS[value] })),
        selected,
      }),
    )
    if (!stage || !canSave()) return
    const toast = accountToast(container)
    try {
      await container.read(funnelProvider.notifier).save(lead, { stage }, true, api => api.stage(id, stage))
      toast.success('مرحلهٔ سرنخ ذخیره شد.')
    } catch (error) {
      toast.error(actionableMessage(error))
    }
  }
}
