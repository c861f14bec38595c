import type { AgentVoice, ContentSettingsDoc } from '../domain/content_settings_doc'
import { formatNeverSay } from '../domain/never_say'
import type { OnboardingProfile } from '../domain/onboarding_profile'
import { type ProfileFormValues, profileFormValues } from '../domain/profile_form'
import { suggestedOnboardingStep } from '../domain/wizard_steps'

/** What the agent sets beside the profile's form. */
export interface WizardChoices {
  /** The text of the neighbourhood input. */
  neighborhood: string
  neverSay: string
  voice: AgentVoice
  areExtrasOpen: boolean
}

export interface WizardState extends WizardChoices {
  values: ProfileFormValues
  /** As the server last sent it. */
  profile: OnboardingProfile
  /** The voice and the never-say text as they were last saved. */
  savedSettings: Pick<WizardChoices, 'neverSay' | 'voice'>
  step: number
  isForward: boolean
  isSaving: boolean
  uploads: number
  /** Counts the saves that ended in a field's message. */
  refusals: number
}

export function filledState(profile: OnboardingProfile, settings: ContentSettingsDoc): WizardState {
  const savedSettings = { neverSay: formatNeverSay(settings.neverSay), voice: settings.voice }
  return {
    neighborhood: '',
    ...savedSettings,
    savedSettings,
    areExtrasOpen: false,
    values: profileFormValues(profile),
    profile,
    step: suggestedOnboardingStep(profile),
    isForward: true,
    isSaving: false,
    uploads: 0,
    refusals: 0,
  }
}

export function isUnsaved(state: WizardState): boolean {
  const { values, profile, neverSay, voice, savedSettings } = state
  return (
    state.uploads > 0 ||
    state.neighborhood.trim() !== '' ||
    neverSay !== savedSettings.neverSay ||
    voice !== savedSettings.voice ||
    JSON.stringify(values) !== JSON.stringify(profileFormValues(profile))
  )
}

export const isBusy = ({ isSaving, uploads }: WizardState): boolean => isSaving || uploads > 0
