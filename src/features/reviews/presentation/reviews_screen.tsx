import { FeatureLockNotice } from '~/core/plan/feature_lock'
import { WebPanelNotice } from '~/core/routing/web_panel_notice'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import IconStar from '~icons/ic/round-star-outline'

export function ReviewsScreen() {
  return (
    <ZPageScaffold title="نظرات مشتریان" fallback="/more">
      <div className="flex flex-col gap-3 px-4 pt-1 pb-5">
        <FeatureLockNotice feature="publicProfile" />
        <ZEmptyState
          icon={IconStar}
          title="نظر مشتری، روی صفحهٔ عمومی شما"
          message="بعد از هر معامله از مشتری نظر بخواهید. هیچ نظری بدون تأیید خودتان منتشر نمی‌شود."
        />
        <WebPanelNotice text="درخواست نظر و تأیید نظرات در پنل وب انجام می‌شود." path="/reviews" />
      </div>
    </ZPageScaffold>
  )
}
