import { type MediaKind, mimeFromPath } from '~/core/media/media_rules'
import { UploadQueue } from '~/core/media/upload_queue'
import { AppException } from '~/core/network/api_error'
import type { Lifetime } from '~/platform/state/latest'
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
  readonly uploads: UploadQueue<ListingMedia>
  readonly #service: ListingMediaService
  readonly #editor: MediaOwner

  constructor(service: ListingMediaService, editor: MediaOwner, onChanged: () => void) {
    this.#service = service
    this.#editor = editor
    this.uploads = new UploadQueue<ListingMedia>({
      owner: editor,
      upload: async ({ path, kind }, options) => ({ kind, url: await service.upload(path, options) }),
      onUploaded: item => this.#put([...this.#items, item]),
      onChanged,
    })
  }

  get isUploading(): boolean {
    return this.uploads.state.progress !== null
  }

  /** Call it in the tap: the browser opens no picker later. */
  async pick(source: PickSource): Promise<void> {
    if (!this.#editor.canAct) return
    await this.uploads.pick(async () => {
      const kind = source === 'video' ? 'video' : 'image'
      const refusal = listingMediaCountError([...this.#items, ...this.uploads.state.waiting, { kind }])
      if (refusal) throw new AppException(refusal)
      const path = await (source === 'video' ? this.#service.pickVideo() : this.#service.pick(source === 'camera'))
      return path === null ? null : { path, kind: kindOf(path) }
    })
  }

  move(from: number, to: number): void {
    const items = [...this.#items]
    items.splice(to, 0, ...items.splice(from, 1))
    this.#put(items)
  }

  remove(index: number): void {
    this.#put(this.#items.toSpliced(index, 1))
  }

  get #items(): readonly ListingMedia[] {
    return this.#editor.form.media
  }

  #put(items: readonly ListingMedia[]): void {
    this.#editor.replace(this.#editor.form.withMedia(items))
  }
}
