import { expect, test } from 'vitest'
import { authenticatedDestination, Onboarding } from './onboarding'

const steps = (...statuses: string[]) => ({ steps: statuses.map(status => ({ id: 'i', title: 't', status })) })

test.each([
  ['a new account, whatever the server says', true, steps('done'), '/onboarding'],
  ['every step done', false, steps('done', 'done'), '/'],
  ['a step of unknown status', null, steps('done', 'skipped'), '/onboarding'],
  ['no steps', null, {}, '/onboarding'],
  ['a failed check', false, { steps: [{}] }, '/'],
])('the right page opens after a sign-in with %s', async (_, isNew, reply, destination) => {
  expect(await authenticatedDestination(isNew, async () => Onboarding.fromJson(reply))).toBe(destination)
})
