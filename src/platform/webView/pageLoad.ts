import type { PageFailure, WebViewProps } from './types';

type Heard = Pick<WebViewProps, 'onLoad' | 'onError' | 'refusesErrorPages'>;

/** Android tells the end of a load that fails first and its failure right behind: so long an end waits. */
const HOLD_MS = 30;

const withoutPlace = (url: string): string => url.split('#', 1)[0] ?? url;

/** Tells how each load of a page has ended, once that is certain. */
export class PageLoad {
  private hold: ReturnType<typeof setTimeout> | undefined;
  private finished: string | null = null;
  /** The page that came with a server's refusal. Android tells of it before the load has even begun. */
  private refusal: string | null = null;

  constructor(private readonly heard: () => Heard) {}

  finish(url: string): void {
    this.tell();
    this.finished = url;
    this.hold = setTimeout(this.tell, HOLD_MS);
  }

  /** The next load may begin at once: then the last one has gone well. */
  readonly tell = (): void => {
    const url = this.finished;
    clearTimeout(this.hold);
    this.finished = null;
    if (url === null) return;
    const isErrorPage = this.refusal === withoutPlace(url);
    if (isErrorPage) this.refusal = null;
    const { refusesErrorPages, onLoad } = this.heard();
    if (!isErrorPage || !refusesErrorPages) onLoad?.(url, isErrorPage);
  };

  fail(failure: PageFailure): void {
    this.end();
    this.heard().onError?.(failure);
  }

  refuse(failure: PageFailure): void {
    this.refusal = withoutPlace(failure.url);
    const { refusesErrorPages, onError } = this.heard();
    if (refusesErrorPages) onError?.(failure);
  }

  readonly end = (): void => {
    clearTimeout(this.hold);
    this.finished = null;
    this.refusal = null;
  };
}
