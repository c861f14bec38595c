import { ZButton } from '~/design_system/buttons/z_button'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { useNavigator } from '~/platform/navigation/page'
import IconHome from '~icons/ic/round-home'
import IconSearchOff from '~icons/ic/round-search-off'

export function NotFoundScreen() {
  const nav = useNavigator()
  return (
    <ZPageScaffold
      title=""
      fallback="/"
      body={
        <ZEmptyState
          icon={IconSearchOff}
          title="این صفحه پیدا نشد"
          message="نشانی اشتباه است یا صفحه حذف شده است."
          action={<ZButton label="رفتن به خانه" icon={IconHome} onPressed={() => nav.go('/')} />}
        />
      }
    />
  )
}
