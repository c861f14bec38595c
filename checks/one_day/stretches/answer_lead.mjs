import { expect } from '../phone.mjs'

export async function answerLead({ back, openTab, part }, day) {
  const conversation = part('conversation:main-conversation-1')
  await openTab('سرنخ‌ها')
  await conversation.click()
  await part('reply').fill(day.reply)
  await part('send-reply').click()
  await expect(part('messages')).toContainText(day.reply)
  await back()
  await conversation.waitFor()
}
