import { ZButton } from '~/design_system/buttons/z_button'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { usePage } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconCardOff from '~icons/ic/outline-credit-card-off'
import IconReceipt from '~icons/ic/outline-receipt-long'
import { bankTransferTargetProvider } from '../data/bank_transfer_target'
import { checkoutLocation, goodsOf } from '../domain/checkout'
import { CHECKOUT_TITLE, CheckoutPage } from './checkout/checkout_page'

const NO_ORDER = {
  icon: IconReceipt,
  title: 'سفارش مشخص نیست',
  message: 'پلن یا بسته را از صفحهٔ صورت‌حساب انتخاب کنید.',
}

const NO_ACCOUNT = {
  icon: IconCardOff,
  title: 'پرداخت فعلاً ممکن نیست',
  message: 'فعلاً شماره کارتی برای واریز نداریم. برای خرید با پشتیبانی تماس بگیرید.',
}

export function BillingPaymentScreen() {
  const { nav, query } = usePage()
  const target = useProvider(bankTransferTargetProvider)
  const goods = goodsOf(query)
  if (goods && target) return <CheckoutPage key={checkoutLocation(goods)} {...{ goods, target }} />
  const action = <ZButton label="صورت‌حساب" onPressed={() => nav.go('/billing')} />
  const body = <ZEmptyState {...(goods ? NO_ACCOUNT : NO_ORDER)} action={action} />
  return <ZPageScaffold title={CHECKOUT_TITLE} fallback="/billing" body={body} />
}
