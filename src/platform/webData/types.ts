/** What all web views of the app have in common. */
export interface WebData {
  /** Stores one cookie as a `Set-Cookie` header writes it. */
  setCookie(url: string, cookie: string): Promise<void>;
  /** Leaves nothing of any page, nor what was photographed for one: the next person is nobody's guest at any shop. */
  clear(): Promise<void>;
  /** What the system's web views call themselves; an empty text when that can't be learned. */
  userAgent(): Promise<string>;
}
