import { expect, test, vi } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { subscriptionOf } from '../../../../server/seeds/plan'
import { postAiRequest, suggestedCaption } from '../domain/post_ai'
import { DEFAULT_QUERY } from '../domain/post_list'
import { copyPost } from './copy_post'
import { postStudioApiProvider } from './post_studio_api'

function start() {
  const demo = demoContainer()
  return { ...demo, api: demo.container.read(postStudioApiProvider) }
}

test('the list asks for all times, and its total leaves deleted posts out', async () => {
  const { api, server } = start()
  const before = await api.list({ ...DEFAULT_QUERY, title: '  ' }, 1)
  expect(server.received('GET /content/posts')[0]?.query).toEqual({
    from: '2000-01-01T00:00:00Z',
    to: '2100-01-01T00:00:00Z',
    page: '1',
    page_size: '25',
    sort: 'desc',
  })
  await api.update('post-1', { status: 'skipped' })
  expect((await api.list(DEFAULT_QUERY, 1)).total).toBe(before.total - 1)
})

test('a slash in an id is escaped in the path', async () => {
  const { api, server } = start()
  await expect(api.get('a/b')).rejects.toMatchObject({ statusCode: 404 })
  expect(server.received().at(-1)?.path).toBe('/content/posts/a%2Fb')
})

test('a copy of a post is a draft with its hashtags, and stays even if the hashtags are refused', async () => {
  const { container, api, server } = start()
  const post = await api.get('post-1')
  const { copy, hashtagsCopied } = await copyPost(container, post)
  expect(hashtagsCopied).toBe(true)
  expect(await api.get(copy.id)).toMatchObject({
    title: `${post.title} (کپی)`,
    status: 'draft',
    media: post.media,
    hashtags: post.hashtags,
  })

  server.switches.failNext('PATCH /content/posts/*', { status: 422 })
  expect(await copyPost(container, post)).toMatchObject({ copy: { hashtags: [] }, hashtagsCopied: false })
})

test('a copy whose answer was lost is created only once, and a second copy can still be made', async () => {
  const { container, api, server } = start()
  const post = await api.get('post-1')
  const copies = async () => (await api.findByTitle(`${post.title} (کپی)`)).length
  server.switches.loseNextAnswer('POST /content/posts')
  await copyPost(container, post)
  expect(await copies()).toBe(1)
  server.switches.dropNext('POST /content/posts')
  await expect(copyPost(container, post)).rejects.toMatchObject({ statusCode: 0 })
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)
  await copyPost(container, post)
  expect(await copies()).toBe(2)
})

test('a scheduled post goes out when its time has come', async () => {
  const { api, server } = start()
  expect((await api.get('post-1')).status).toBe('scheduled')
  server.demo.setClock((await api.get('post-1')).scheduledAt)
  expect((await api.get('post-1')).status).toBe('published')
  expect((await api.get('post-6')).status).toBe('failed')
})

test('a caption suggestion costs credits', async () => {
  const { api, account } = start()
  const used = subscriptionOf(account).monthlyUsed
  const script = await api.createScript(postAiRequest(' نوساز و نورگیر ', true))
  expect(suggestedCaption(script)).toMatch(/نوساز و نورگیر\n\n.+\n\n#املاک #/)
  expect(subscriptionOf(account).monthlyUsed).toBeGreaterThan(used)
})
