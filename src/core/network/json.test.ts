import { expect, test } from 'vitest'
import * as json from './json'

const Plan = json.model({
  id: json.text,
  aiCredits: json.int.or(0),
  status: json.oneOf({ pastDue: 'past_due', unknown: 'unknown' }, 'unknown'),
  hasTour: json.bool.orNull.at('tour_3d'),
  tags: json.list(json.text).or([]),
})

test('a model reads and writes its wire names; only what is missing or null takes a default', () => {
  const wire = { id: 'p', ai_credits: 12, status: 'past_due', tour_3d: true, tags: ['a'] }
  const plan = Plan.fromJson({ ...wire, ai_credits: 12.9, other: 1 })
  expect(plan).toEqual({ id: 'p', aiCredits: 12, status: 'pastDue', hasTour: true, tags: ['a'] })
  expect(Plan.toJson(plan)).toEqual(wire)
  expect(Plan.fromJson({ id: '', ai_credits: null, status: 'expired' })).toEqual({
    id: '',
    aiCredits: 0,
    status: 'unknown',
    hasTour: null,
    tags: [],
  })
})

test.each([
  {},
  { id: 7 },
  { id: 'p', ai_credits: '12' },
  { id: 'p', tour_3d: 'true' },
  { id: 'p', tags: [null] },
  null,
])('a model refuses a wrong value instead of converting it: %j', wire => {
  expect(() => Plan.fromJson(wire)).toThrow(TypeError)
})
