addEventListener('message', ({ data }: MessageEvent<string>) => {
  try {
    postMessage({ value: JSON.parse(data) })
  } catch {
    postMessage({ isMalformed: true })
  }
})
