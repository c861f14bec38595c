import { expect, test } from 'vitest'
import { isAnswered, SupportTicket, ticketSectionLabel } from './support_ticket'
import { imageTypeOf, validateTicketDescription, validateTicketImage, validateTicketTitle } from './support_ticket_form'

test.each([
  [{}, false, null],
  [{ replied_at: '2026-01-02T00:00:00Z', section: '/leads' }, false, 'سرنخ‌ها'],
  [{ reply: ' ', section: '/new-page' }, true, '/new-page'],
])('a ticket with %j: answered %s, section %s', (members, answered, label) => {
  const ticket = SupportTicket.fromJson({ id: '7', title: 'a', description: '', created_at: '', ...members })
  expect([isAnswered(ticket), ticketSectionLabel(ticket)]).toEqual([answered, label])
})

test.each([
  [validateTicketTitle, 160],
  [validateTicketDescription, 5000],
])('%o takes %i characters, without the blanks around them', (validate, limit) => {
  expect(validate(` ${'a'.repeat(limit)}\n`)).toBeNull()
  expect(validate('a'.repeat(limit + 1))).toContain('حداکثر')
  expect(validate('  ')).toContain('وارد کنید')
})

test.each([
  ['a.png', 'image/png', 2_097_152, true],
  ['a.png', 'image/png', 2_097_153, false],
  ['a.jpg', 'image/gif', 1, false],
  ['IMG.1.JPG', '', 1, true],
  ['a.heic', '', 1, false],
])('the image %s of type "%s" and %i bytes passes: %s', (name, type, size, passes) => {
  expect(validateTicketImage(imageTypeOf({ name, type }), size) === null).toBe(passes)
})
