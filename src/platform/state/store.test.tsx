import { StrictMode } from 'react'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { Container } from '../providers/container'
import { ProviderScope } from '../providers/react'
import { Store, useController, useStore } from './store'

class Form extends Store<{ name: string; city: string }> {
  subscriptions = 0
  readonly type = (change: Partial<Form['state']>) => this.set(change)

  protected override onAttach() {
    this.subscriptions++
    return [() => this.subscriptions--]
  }
}

test('a controller lives as long as its component, which is drawn only for the part that it selects', async () => {
  const form = new Form({ name: '', city: '' })
  const drawn = new Set<string>()
  function Name() {
    const controller = useController(() => form)
    const { name } = useStore(controller, ({ name }) => ({ name }))
    drawn.add(`${name}/${form.state.city}`)
    return <p>{name}</p>
  }
  const screen = await render(
    <StrictMode>
      <ProviderScope container={new Container()}>
        <Name />
      </ProviderScope>
    </StrictMode>,
  )
  expect([form.subscriptions, form.signal.aborted]).toEqual([1, false])

  form.type({ city: 'Tabriz' })
  await new Promise(requestAnimationFrame)
  form.type({ name: 'Sara' })
  await expect.element(screen.getByText('Sara')).toBeVisible()
  expect([...drawn]).toEqual(['/', 'Sara/Tabriz'])

  await screen.unmount()
  expect([form.subscriptions, form.signal.aborted]).toEqual([0, true])
})
