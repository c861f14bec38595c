import { type MediaKind, mimeFromPath } from '~/core/media/media_rules'
import { AppException } from '~/core/network/api_error'
import type { Lifetime } from '~/platform/state/latest'
import { files } from '~/platform/storage/files'
import type { ListingMediaService } from '../../../data/listing_media_service'
import type { ListingForm } from '../../../domain/listing_form'
import type { ListingMedia } from '../../../domain/listing_models'
import { listingMediaCountError } from '../../../domain/media_upload'

const kindOf = (path: string): MediaKind => (mimeFromPath(path).startsWith('video/') ? 'video' : 'image')

export type PickSource = 'camera' | 'gallery' | 'video'

interface MediaOwner extends Lifetime {
  readonly form: ListingForm
  readonly canAct: boolean
  replace(form: ListingForm): void
}

/** The form's photos and videos: picks and uploads one at a time, moves and removes. */
export class EditorMedia {
  /** From 0 to 1 while an upload runs. */
  progress: number | null = null
  /** Of the last pick or upload. */
  error: unknown
  /** The picked files that have not arrived. The listing never goes without them. */
  waiting: readonly string[] = []
  readonly #service: ListingMediaService
  readonly #editor: MediaOwner
  readonly #onChanged: () => void

  constructor(service: ListingMediaService, editor: MediaOwner, onChanged: () => void) {
    this.#service = service
    this.#editor = editor
    this.#onChanged = onChanged
  }

  get isUploading(): boolean {
    return this.progress !== null
  }

  /** Call it in the tap: the browser opens no picker later. */
  async pick(source: PickSource): Promise<void> {
    if (!this.#editor.canAct) return
    try {
      const kind: MediaKind = source === 'video' ? 'video' : 'image'
      const chosen = [...this.#items, ...this.waiting.map(path => ({ kind: kindOf(path), url: path }))]
      const refusal = listingMediaCountError([...chosen, { kind, url: '' }])
      if (refusal) throw new AppException(refusal)
      const path = await (source === 'video' ? this.#service.pickVideo() : this.#service.pick(source === 'camera'))
      if (path === null) return
      if (this.#editor.signal.aborted || !this.#editor.canAct) return files.free(path)
      this.waiting = [...this.waiting, path]
      await this.upload()
    } catch (error) {
      this.error = error
      this.#onChanged()
    }
  }

  /** Sends whatever waits. */
  readonly upload = async (): Promise<void> => {
    if (!this.#editor.canAct) return
    this.error = undefined
    for (const path of this.waiting) {
      this.#report(0)
      try {
        const url = await this.#service.upload(path, fraction => this.#report(fraction), this.#editor.signal)
        this.#put([...this.#items, { kind: kindOf(path), url }])
        this.#drop(path)
      } catch (error) {
        this.error = error
      }
    }
    this.#report(null)
  }

  move(from: number, to: number): void {
    const items = [...this.#items]
    items.splice(to, 0, ...items.splice(from, 1))
    this.#put(items)
  }

  remove(index: number): void {
    this.#put(this.#items.toSpliced(index, 1))
  }

  readonly dropWaiting = (): void => {
    for (const path of this.waiting) this.#drop(path)
    this.error = undefined
    this.#onChanged()
  }

  get #items(): readonly ListingMedia[] {
    return this.#editor.form.media
  }

  #put(items: readonly ListingMedia[]): void {
    this.#editor.replace(this.#editor.form.withMedia(items))
  }

  #drop(path: string): void {
    this.waiting = this.waiting.filter(other => other !== path)
    files.free(path)
  }

  #report(progress: number | null): void {
    this.progress = progress
    this.#onChanged()
  }
}
