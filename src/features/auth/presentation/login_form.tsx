import type { Ref } from 'react'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZTextButton } from '~/design_system/buttons/z_text_button'
import { ZForm, type ZFormHandle } from '~/design_system/fields/z_form'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { ZAnimatedHeight } from '~/design_system/motion/z_animated_height'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { zEntrance } from '~/design_system/motion/z_entrance'
import { ZPageHeading } from '~/design_system/page/z_page_heading'
import { ZMotion } from '~/design_system/theme/z_motion'
import { validateIdentifier } from '../domain/login_validators'
import { LOGIN_MODES, type LoginMode, type LoginState } from './login_state'
import { type LoginProps, LoginStepSection } from './login_step_section'
import { ResendButton } from './resend_button'

const MODE_TEXTS: Record<LoginMode, { hint: string; link: string }> = {
  password: { hint: 'با رمز عبور وارد شوید؛ برای ورود اول از کد پیامکی استفاده کنید.', link: 'ورود با رمز عبور' },
  otp: { hint: 'ورود اول یا ورود بدون رمز با کد پیامکی انجام می‌شود.', link: 'ورود با کد پیامکی' },
  forgot: { hint: 'برای ساخت رمز تازه، کد تأیید را دریافت کنید.', link: 'رمز را فراموش کرده‌ام' },
}

export function LoginForm({ ref, login, state }: LoginProps & { ref: Ref<ZFormHandle> }) {
  const { mode, isCodeSent, isBusy } = state
  return (
    <ZForm ref={ref}>
      <ZPageHeading {...zEntrance(1, 'text-headline-small')}>ورود به پنل زولِوان</ZPageHeading>
      <ZAnimatedHeight contentKey={mode} className="mt-2">
        <ZCrossFade contentKey={mode} durationMs={ZMotion.mediumMs}>
          <p className="text-muted-foreground">{MODE_TEXTS[mode].hint}</p>
        </ZCrossFade>
      </ZAnimatedHeight>
      <ZTextField
        label="شماره موبایل"
        hint="۰۹۱۲۳۴۵۶۷۸۹"
        kind="phone"
        value={state.identifier}
        onChanged={text => login.type('identifier', text)}
        validator={validateIdentifier}
        fieldName="identifier"
        serverErrors={login.errors}
        autofillHints="username"
        enabled={!isCodeSent && !isBusy}
        textInputAction={mode === 'password' ? 'next' : 'done'}
        className="mt-6"
      />
      <LoginStepSection login={login} state={state} />
      <ZButton
        type="submit"
        size="lg"
        expand
        label={submitLabel(state)}
        loading={isBusy}
        onPressed={() => login.submit()}
        className="mt-6"
      />
      <ZCollapse open={isCodeSent} className="pt-2 text-center">
        <ResendButton key={state.resendAt} resendAt={state.resendAt} onPressed={isBusy ? null : () => login.resend()} />
      </ZCollapse>
      <LoginModeLinks login={login} state={state} />
    </ZForm>
  )
}

function submitLabel({ mode, isCodeSent, isBusy }: LoginState): string {
  if (isBusy) return 'در حال بررسی…'
  if (mode === 'password') return 'ورود با رمز عبور'
  if (!isCodeSent) return 'دریافت کد تأیید'
  return mode === 'forgot' ? 'تغییر رمز و ورود' : 'تأیید و ورود'
}

function LoginModeLinks({ login, state }: LoginProps) {
  return (
    <div className="mt-3 flex flex-wrap justify-center gap-x-4">
      {LOGIN_MODES.filter(mode => mode !== state.mode).map(mode => (
        <ZTextButton
          key={mode}
          label={MODE_TEXTS[mode].link}
          muted={mode !== 'password'}
          onPressed={state.isBusy ? null : () => login.switchMode(mode)}
        />
      ))}
    </div>
  )
}
