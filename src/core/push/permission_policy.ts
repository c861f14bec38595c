import { DAY_MS } from '../utils/durations'
import type { PushPermission } from './push_gateway'
import type { PrePromptState } from './push_prefs'

const MAX_SHOWINGS = 2
const PAUSE_MS = 3 * DAY_MS

/**
 * Tells whether to show the pre-prompt, the app's own question before the system's. It comes at most twice, three days
 * apart, and never again once the agent has refused the system's question.
 */
export function shouldShowPrePrompt(now: number, permission: PushPermission, state: PrePromptState): boolean {
  if (permission === 'granted' || state.systemDenied || state.shownCount >= MAX_SHOWINGS) return false
  return state.lastShownAt === null || now - state.lastShownAt >= PAUSE_MS
}
