/** A web address. It breaks after a slash, and within a part only where that is longer than the line. */
export function ZAddress({ url }: { url: string }) {
  return url.split(/(?<=[^:/]\/)/).map(part => (
    <span key={part} className="inline-block max-w-full">
      {part}
    </span>
  ))
}
