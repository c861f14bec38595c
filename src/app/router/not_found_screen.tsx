import { ZButton } from '~/design_system/z_button'
import { ZEmptyState } from '~/design_system/z_empty_state'
import { ZPageScaffold } from '~/design_system/z_page_scaffold'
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
          message="نشانی اشتباه است یا صفحه برداشته شده است."
          action={<ZButton label="رفتن به خانه" icon={IconHome} onPressed={() => nav.go('/')} />}
        />
      }
    />
  )
}
