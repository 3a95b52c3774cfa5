/** The subscribers of one kind of news. */
export class Listeners<T> {
  private readonly held = new Set<{ tell: (news: T) => void }>();

  get isEmpty(): boolean {
    return this.held.size === 0;
  }

  /** Returns the unsubscribe function. One function may subscribe twice. */
  readonly add = (tell: (news: T) => void): (() => void) => {
    const entry = { tell };
    this.held.add(entry);
    return () => {
      this.held.delete(entry);
    };
  };

  readonly tell = (news: T): void => {
    for (const entry of [...this.held]) entry.tell(news);
  };
}
