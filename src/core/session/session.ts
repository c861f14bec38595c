/** The tokens of the signed-in agent. They are private members, so that no log and no snapshot shows them. */
export class Session {
  readonly #accessToken: string
  readonly #refreshToken: string

  constructor(accessToken: string, refreshToken: string) {
    this.#accessToken = accessToken
    this.#refreshToken = refreshToken
  }

  /** A session only when both tokens are non-empty texts. */
  static of(accessToken: unknown, refreshToken: unknown): Session | null {
    if (typeof accessToken !== 'string' || typeof refreshToken !== 'string') return null
    return accessToken && refreshToken ? new Session(accessToken, refreshToken) : null
  }

  get accessToken(): string {
    return this.#accessToken
  }

  get refreshToken(): string {
    return this.#refreshToken
  }

  /** Whose session it is: the `sub` and `org` claims, or the token itself when it cannot be read. */
  get accountKey(): string {
    try {
      const payload = this.#accessToken.split('.')[1] ?? ''
      const { sub, org } = JSON.parse(atob(payload.replaceAll('-', '+').replaceAll('_', '/')))
      return sub === undefined ? this.#accessToken : JSON.stringify([sub, org])
    } catch {
      return this.#accessToken
    }
  }

  toString(): string {
    return 'Session(…)'
  }
}
