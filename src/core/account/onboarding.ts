import * as json from '../network/json'

export const OnboardingStepStatus = json.oneOf(['done', 'current', 'todo'], 'todo')
export type OnboardingStepStatus = json.Type<typeof OnboardingStepStatus>

export const OnboardingStep = json.model({
  id: json.text,
  title: json.text,
  description: json.text.orNull,
  status: OnboardingStepStatus,
  href: json.text.orNull,
})
export type OnboardingStep = json.Type<typeof OnboardingStep>

/** How far the account's setup is, as the server sees it. */
export const Onboarding = json.model({ completeness: json.int.or(0), steps: json.list(OnboardingStep).or([]) })
export type Onboarding = json.Type<typeof Onboarding>

/** Returns the page that opens after a sign-in. If the setup steps cannot be loaded, it is the home page. */
export async function authenticatedDestination(
  isNew: boolean | null,
  loadOnboarding: () => Promise<Onboarding>,
): Promise<'/onboarding' | '/'> {
  if (isNew) return '/onboarding'
  try {
    const { steps } = await loadOnboarding()
    return steps.length > 0 && steps.every(step => step.status === 'done') ? '/' : '/onboarding'
  } catch {
    return '/'
  }
}
