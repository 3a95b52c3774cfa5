/** However much has arrived, the person gets only so many pop-ups in a row. */
const WINDOW_MS = 120_000;
const MOST = 5;
const MARGIN_MS = 50;

export class RecentPopUps {
  private times: readonly number[] = [];

  note(now = Date.now()): void {
    this.times = [...this.recent(now), now];
  }

  /** How long until there may be another one; 0 for now. */
  wait(now = Date.now()): number {
    const recent = this.recent(now);
    return recent[0] === undefined || recent.length < MOST ? 0 : recent[0] + WINDOW_MS - now + MARGIN_MS;
  }

  count(now = Date.now()): number {
    return this.recent(now).length;
  }

  clear(): void {
    this.times = [];
  }

  private recent(now: number): readonly number[] {
    return this.times.filter((time) => now - time < WINDOW_MS);
  }
}
