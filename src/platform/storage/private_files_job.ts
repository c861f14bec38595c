/** What the page asks of `private_files.worker.ts`. */
export type Job =
  | { kind: 'append'; file: FileSystemFileHandle; bytes: ReadableStream<Uint8Array> }
  | { kind: 'sha256'; file: FileSystemFileHandle }

/** Any number of progress reports, then one of the other two. */
export type Report = { writtenBytes: number } | { result: string } | { failure: string }
