import { isSameOrigin } from '../address';
import { randomKey } from '../randomKey';

/** Android knows documents without a site by this name: pages that come from a file, and frames that were shut off. */
const NO_SITE = 'null';
/** What the page says first of all: whether somebody else can have spoken before. */
const ALONE = 'orvik-alone';
const CROWDED = 'orvik-crowded';
const MOST_WAITING = 50;

interface Words {
  readonly text: string;
  /** The address of the document, or its site. */
  readonly speaker: string;
}

/**
 * Tells the page from the frames in it: all of them can speak with the app, and Android can't say whose words they are. So
 * a script that runs in the page alone, before its own, has it begin each message with a key.
 *
 * There are two keys. A page can find out its own, and one of the network may know nothing by which its frame could pass
 * for a page that lies on the phone.
 */
export class PageVoice {
  private readonly ofFiles = randomKey();
  private readonly ofSites = randomKey();
  private hasSaidKey = false;
  /** Android can be slower with the script than a page with its first words. */
  private waiting: string[] = [];

  readonly script = `(() => {
    const app = window.ReactNativeWebView;
    if (!app || app.hasKey) return;
    const key = location.protocol === 'file:' ? '${this.ofFiles}' : '${this.ofSites}';
    const send = app.postMessage.bind(app);
    const speak = (text) => send(key + text);
    app.postMessage = speak;
    // Android's web views from before 2021 keep their own function there, but not their own object.
    if (app.postMessage !== speak) window.ReactNativeWebView = { postMessage: speak };
    window.ReactNativeWebView.hasKey = true;
    send(key + (window.length === 0 ? '${ALONE}' : '${CROWDED}'));
  })(); true;`;

  constructor(private page: string) {}

  /** Another page comes. */
  begin(page: string): void {
    this.page = page;
    this.hasSaidKey = false;
    this.waiting = [];
  }

  /** What the page has said by that: nothing for a frame's words, and more than one thing when it had to wait. */
  hear(given: string, speaker: string): readonly Words[] {
    const page = this.page.startsWith('file:') ? this.page : '';
    const key = [this.ofFiles, this.ofSites].find((one) => given.startsWith(one));
    if (key) {
      this.hasSaidKey = true;
      const waiting = this.waiting.splice(0);
      const text = given.slice(key.length);
      const site = speaker === NO_SITE ? (key === this.ofFiles && page) || '' : speaker;
      const said = text === ALONE ? waiting : text === CROWDED ? [] : [text];
      return said.map((words) => ({ text: words, speaker: site }));
    }
    if (this.hasSaidKey) return [];
    // A page can keep the key back, and have a brand's in a frame: only its own site is heard without one.
    if (isSameOrigin(speaker, this.page)) return [{ text: given, speaker }];
    if (page && this.waiting.length < MOST_WAITING) this.waiting.push(given);
    return [];
  }
}
