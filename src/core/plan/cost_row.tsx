import IconCoin from '~icons/ic/outline-toll'
import { toPersianDigits } from '../utils/number'

interface CostRowProps {
  /** What is paid for: «هزینهٔ ساخت». */
  label: string
  cost: number
  /** The agent's credits, where they are known. */
  available?: number | null | undefined
  availableLabel?: string | undefined
  testId?: string | undefined
}

/** The price in credits, above the button that spends them. */
export function CostRow({ label, cost, available, availableLabel = 'اعتبار در دسترس', testId }: CostRowProps) {
  return (
    <div data-testid={testId} className="flex items-center gap-2">
      <IconCoin className="size-4.5 text-primary" />
      <p className="min-w-0 text-body-small">
        {label}{' '}
        <strong className="whitespace-nowrap text-foreground text-label-large">{toPersianDigits(cost)} اعتبار</strong>
        {typeof available === 'number' && (
          <>
            {' · '}
            <span className="inline-block">{`${availableLabel} ${toPersianDigits(available)}`}</span>
          </>
        )}
      </p>
    </div>
  )
}
