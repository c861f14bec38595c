/** A web address. It breaks after a slash or a dot, and its last part only where that is longer than a line. */
export function ZAddress({ url }: { url: string }) {
  const parts = url.split(/(?<=\/)(?!\/)|(?<=\.)(?=.*\/)/)
  const last = parts.pop()
  return (
    <>
      {parts.flatMap(part => [part, <wbr key={part} />])}
      <span className="inline-block max-w-full">{last}</span>
    </>
  )
}
