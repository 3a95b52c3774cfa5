/** What a page says of its own failures, written to the log once for each. */
import { APPLET } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { getText, type PlainObject } from '@/core/util/objects';
import { originOf } from '@/core/util/url';

const log = logger('AppletWebView');
const MOST_KEYS = 50;
/** A page without one of its pictures still works. */
const NEEDED_TAGS: readonly unknown[] = ['script', 'link'];

export class PageReports {
  private readonly known = new Set<string>();

  constructor(private readonly about: { readonly widgetId: string; readonly sourceUri: string }) {}

  take({ kind: given, url, tag, message, line }: PlainObject): void {
    const kind = typeof given === 'string' ? given : 'js';
    const isResource = kind === 'resource';
    if (isResource && !NEEDED_TAGS.includes(tag)) return;
    const key = `${kind}:${getText({ url }, 'url') || getText({ message }, 'message') || ''}`;
    // A page that fails in ever new ways must not fill the log either.
    if (this.known.has(key) || this.known.size >= MOST_KEYS) return;
    this.known.add(key);
    const code = isResource ? APPLET.APPLET_RESOURCE_MISSING : APPLET.APPLET_RUNTIME_ERROR;
    const address = typeof url === 'string' && !url.startsWith('file:') ? originOf(url) : url;
    log.error('applet.webview.error', { code, kind, ...this.about, url: address, tag, message, line });
  }
}
