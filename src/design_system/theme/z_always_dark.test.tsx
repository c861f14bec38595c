import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { useNavigator } from '~/platform/navigation/page'
import { tap } from '~/testing/locators'
import { openComponent } from '~/testing/open_app'
import { ZButton } from '../buttons/z_button'
import { showZDialog } from '../overlays/z_dialog'
import { showZSheet } from '../overlays/z_sheet'
import { ZAlwaysDark } from './z_always_dark'

const colorOf = async (text: string) => getComputedStyle(await page.getByText(text).findElement()).color

function Openers() {
  const nav = useNavigator()
  const onDialog = () => showZDialog(nav, () => <p>in the dialog</p>)
  return (
    <ZButton
      label="sheet"
      onPressed={() => showZSheet(nav, () => <ZButton label="dialog" onPressed={onDialog} />, { title: 'tools' })}
    />
  )
}

test.each([
  ['dark', 'rgb(249, 250, 251)'],
  ['plain', 'rgb(16, 24, 40)'],
])('a sheet, and a dialog over it, take the colours of the %s page', async (kind, foreground) => {
  const Root = kind === 'dark' ? ZAlwaysDark : 'div'
  await openComponent(() => (
    <Root>
      <Openers />
    </Root>
  ))
  await tap('sheet')
  expect(await colorOf('tools')).toBe(foreground)
  await tap('dialog')
  expect(await colorOf('in the dialog')).toBe(foreground)
})
