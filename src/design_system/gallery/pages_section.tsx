import { useState } from 'react'
import { useNavigator, usePage } from '~/platform/navigation/page'
import IconInfo from '~icons/ic/round-info'
import { leaveFormPage } from '../buttons/z_back_button'
import { ZButton } from '../buttons/z_button'
import { ZIconButton } from '../buttons/z_icon_button'
import { ZPressable } from '../buttons/z_pressable'
import { ZTextField } from '../fields/z_text_field'
import { ZCrossFade } from '../motion/z_cross_fade'
import { ZOpenContainer } from '../motion/z_open_container'
import { ZSharedAxisTransition } from '../motion/z_shared_axis_transition'
import { useLeaveGuard } from '../overlays/use_leave_guard'
import { ZToast } from '../overlays/z_toast'
import { ZFormBottomBar, ZFormContent, ZFormPageScaffold } from '../page/z_form_page_scaffold'
import { showZPage, ZModalPageScaffold } from '../page/z_modal_page'
import { ZPageScaffold } from '../page/z_page_scaffold'
import { ZPullToRefresh } from '../page/z_pull_to_refresh'
import { SAMPLE_TEXT, SampleRows } from './samples'

const slowRefresh = () => new Promise(resolve => setTimeout(resolve, 1500))

export function Section() {
  const nav = useNavigator()
  const [isSecond, setSecond] = useState(false)
  const step = <p className="rounded-lg border bg-card p-4">{isSecond ? SAMPLE_TEXT : 'گام نخست'}</p>
  return (
    <>
      <div className="flex flex-wrap gap-x-2">
        <ZButton label="صفحهٔ فهرست" variant="outline" onPressed={() => nav.pushPage(ListPage)} />
        <ZButton label="صفحهٔ فرم" variant="outline" onPressed={() => nav.pushPage(FormPage)} />
        <ZButton label="صفحهٔ رویی" variant="outline" onPressed={() => showZPage(nav, () => <ModalPage />)} />
        <ZButton label="تغییر گام" variant="outline" onPressed={() => setSecond(!isSecond)} />
      </div>
      <ZSharedAxisTransition contentKey={`${isSecond}`} isBackward={!isSecond}>
        {step}
      </ZSharedAxisTransition>
      <ZCrossFade contentKey={`${isSecond}`}>{step}</ZCrossFade>
      <ZOpenContainer
        closedBuilder={open => (
          <ZPressable onTap={open} className="block w-full rounded-lg border bg-card p-4 py-10">
            کارتی که باز می‌شود
          </ZPressable>
        )}
        openBuilder={() => <ListPage />}
      />
      <div className="h-48 overflow-clip rounded-lg border bg-card">
        <ZPullToRefresh onRefresh={slowRefresh}>
          <SampleRows />
        </ZPullToRefresh>
      </div>
      <div className="h-48 overflow-clip rounded-lg border bg-card">
        <ZPullToRefresh onRefresh={slowRefresh} isReversed>
          <SampleRows />
        </ZPullToRefresh>
      </div>
    </>
  )
}

function ListPage() {
  return (
    <ZPageScaffold
      title="محله‌ها"
      actions={<ZIconButton icon={IconInfo} tooltip="راهنما" onPressed={() => ZToast.info(SAMPLE_TEXT)} />}
      onRefresh={slowRefresh}
    >
      <SampleRows />
    </ZPageScaffold>
  )
}

function ModalPage() {
  const { pop } = usePage()
  const [name, setName] = useState('')
  useLeaveGuard({ isDirty: name !== '' })
  return (
    <ZModalPageScaffold
      title="مخاطب تازه"
      subtitle={SAMPLE_TEXT}
      actions={<ZIconButton icon={IconInfo} tooltip="راهنما" onPressed={() => ZToast.info(SAMPLE_TEXT)} />}
      bottomBar={
        <ZFormBottomBar>
          <ZButton label="ذخیره" size="lg" onPressed={pop} />
        </ZFormBottomBar>
      }
    >
      <ZFormContent>
        <ZTextField label="نام" value={name} onChanged={setName} />
      </ZFormContent>
    </ZModalPageScaffold>
  )
}

function FormPage() {
  const page = usePage()
  const leave = () => leaveFormPage(page)
  return (
    <ZFormPageScaffold
      title="ویرایش فایل"
      dirty={false}
      onBack={leave}
      bottomBar={
        <ZFormBottomBar>
          <ZButton label="ذخیره" size="lg" onPressed={leave} />
          <ZButton label="انصراف" variant="ghost" onPressed={leave} />
        </ZFormBottomBar>
      }
    >
      <ZFormContent>{SAMPLE_TEXT.repeat(20)}</ZFormContent>
    </ZFormPageScaffold>
  )
}
