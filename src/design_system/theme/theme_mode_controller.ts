import { sharedPreferencesProvider } from '~/core/storage/shared_preferences'
import { Notifier, notifierProvider, type Ref } from '~/platform/providers/container'

const MODES = ['system', 'light', 'dark'] as const
export type ThemeMode = (typeof MODES)[number]

/** `index.html` reads this key too, so that a dark start never flashes white. */
const KEY = 'zolevane.theme_mode'

export class ThemeModeController extends Notifier<ThemeMode> {
  build(ref: Ref): ThemeMode {
    const stored = ref.watch(sharedPreferencesProvider).get(KEY)
    return MODES.find(mode => mode === stored) ?? 'light'
  }

  /** Shows the mode at once; rejects when it could not be stored. */
  select(mode: ThemeMode): Promise<void> {
    this.state = mode
    return this.ref.read(sharedPreferencesProvider).set(KEY, mode)
  }
}

export const themeModeProvider = notifierProvider(() => new ThemeModeController())
