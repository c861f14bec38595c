import { expect, test } from 'vitest'
import { importProblems } from './import_rules.mjs'

const problems = (file, path) => importProblems(`src/${file}`, `import { a } from '${path}'`)

test.each([
  ['features/more/presentation/a.tsx', '~/features/auth/data/auth_api', 'only its exports'],
  ['features/more/presentation/deep/a.tsx', '../../../../features/auth/model/x', 'only its exports'],
  ['features/more/a.ts', '../auth/domain/exports', 'only its exports'],
  ['app/shell/a.tsx', '~/features/auth/data/auth_api', 'only its exports'],
  ['features/more/data/a.ts', '~/features/more/domain/b', 'relative'],
  ['features/more/domain/a.ts', '../data/api', 'none above'],
  ['features/more/domain/deep/a.ts', '../../presentation/b.tsx', 'none above'],
  ['features/more/data/a.ts', '../presentation/b', 'none above'],
  ['features/video_editor/model/edits/a.ts', '../../presentation/page/b', 'none above'],
  ['features/post_studio/cover/design/a.ts', '../studio/b', 'none above'],
  ['features/post_studio/domain/a.ts', '../workbench/b', 'none above'],
  ['features/post_studio/data/a.ts', '../cover/studio/b', 'none above'],
  ['features/video_editor/a.ts', '~/features/post_studio/exports', 'never imports'],
  ['features/leads/data/a.ts', '../../listings/exports', 'never imports'],
  ['features/more/data/a.ts', '../../../../server/app', 'only tests'],
  ['main.tsx', '~/testing/open_app', 'only tests'],
  ['features/more/data/a.ts', './more_testing', 'only tests'],
  ['features/more/data/a.ts', '~/app/router/routes', 'downwards'],
  ['core/plan/a.ts', '../../features/auth/exports', 'downwards'],
  ['core/utils/a.ts', '../network/api_client', 'downwards'],
  ['core/utils/a.ts', '~/design_system/cx', 'downwards'],
  ['design_system/a.ts', '~/core/network/api_client', 'downwards'],
  ['design_system/a.ts', '~/zolvane_video_engine/video_engine', 'downwards'],
  ['zolvane_video_engine/a.ts', '~/core/network/api_client', 'downwards'],
  ['zolvane_video_engine/a.ts', '~/design_system/cx', 'downwards'],
  ['platform/a.ts', '~/core/utils/number', 'downwards'],
])('%s may not import %s', (file, path, problem) => {
  expect(problems(file, path)).toEqual([expect.stringContaining(problem)])
})

test.each([
  ['features/post_studio/data/a.ts', '~/features/video_editor/exports'],
  ['features/video_editor/model/a.ts', '~/zolvane_video_engine/project/timeline'],
  ['features/more/domain/a.test.ts', '../../../../server/seeds/account'],
  ['zolvane_video_engine/a.ts', '~/core/utils/number'],
  ['design_system/a.ts', '~/core/network/api_error'],
  ['core/plan/a.ts', '~/design_system/cx'],
  ['app/router/routes.ts', '~/features/more/presentation/more_screen'],
])('%s may import %s', (file, path) => {
  expect(problems(file, path)).toEqual([])
})

test.each([
  "export * from '~/app/a'",
  "import '~/app/a.css'",
  "await import(\n  '~/app/a'\n)",
  "new Worker(new URL('../app/a.worker.ts', import.meta.url))",
])('the import rules also recognise %j', source => {
  expect(importProblems('src/core/a.ts', source)).toHaveLength(1)
})
