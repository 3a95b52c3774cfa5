import { inBrowser } from '../host';
import type { Listeners } from '../listeners';
import { onReset } from './resets';

let isClosed = false;
onReset(() => {
  isClosed = false;
});

export const isAppClosed = (): boolean => isClosed;

export const launchControls = {
  /** From now on a link, a push or a notification that is tapped starts the app: load its page anew. */
  closeApp(): void {
    isClosed = true;
  },
};

/** News that starts the app when nobody hears of it, and that waits for the page which is loaded for that. */
export class Launches<T> {
  private readonly entry: string;
  private news: T | null;

  constructor(
    name: string,
    private readonly listeners: Listeners<T>,
  ) {
    this.entry = `launch.${name}`;
    this.news = JSON.parse((inBrowser && sessionStorage.getItem(this.entry)) || 'null');
    onReset(() => this.forget());
  }

  tell(news: T): void {
    if (!isClosed && !this.listeners.isEmpty) {
      this.listeners.tell(news);
      return;
    }
    this.news = news;
    if (inBrowser) sessionStorage.setItem(this.entry, JSON.stringify(news));
  }

  /** As on a phone, the answer stays the same until the app ends; its next start has another reason. */
  read(): T | null {
    if (inBrowser && !isClosed) sessionStorage.removeItem(this.entry);
    return this.news;
  }

  /** The same, handed out once. */
  take(): T | null {
    const news = this.read();
    this.news = null;
    return news;
  }

  private forget(): void {
    this.news = null;
    if (inBrowser) sessionStorage.removeItem(this.entry);
  }
}
