/** What the screen of a page is opened with. It comes by navigation, which links and pages can ask for, too. */
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { isRemoteUrl } from '@/core/util/url';
import { DEFAULT_BAG } from '@/shared/bag/bagService';
import { type PageSettings, readPageSettings } from '@/shared/ui/browser/pageSettings';

export interface AppletScreenParams {
  readonly url: string;
  readonly title?: string;
  readonly cardId: string;
  readonly widgetKey: string;
  readonly bagName: string;
  readonly launchId: string;
  readonly recoverFromFreshSSO: boolean;
  readonly homeUrl?: string;
  readonly hasBag: boolean;
  readonly guest?: boolean;
  readonly headless: boolean;
  readonly hideStatusBar: boolean;
  readonly edgeToEdgeTop: boolean;
  readonly settings: PageSettings;
  /** How the app searches the shop that the page shows. */
  readonly searchConfig?: PlainObject;
}

const remote = (url: string | undefined): string | undefined => (url && isRemoteUrl(url) ? url : undefined);

export function readAppletScreenParams(params: unknown): AppletScreenParams {
  const text = (name: string) => getText(params, name) ?? '';
  const flag = (name: string) => getField(params, name, 'flag') === true;
  return {
    url: remote(text('url')) ?? 'about:blank',
    title: getText(params, 'title'),
    cardId: text('cardId'),
    widgetKey: text('widgetKey'),
    bagName: text('bagName') || DEFAULT_BAG,
    launchId: text('launchId'),
    recoverFromFreshSSO: flag('recoverFromFreshSSO'),
    homeUrl: remote(getText(params, 'options.homeUrl')),
    hasBag: flag('options.onBagPress'),
    guest: getField(params, 'guest', 'flag'),
    headless: flag('options.headless'),
    hideStatusBar: flag('options.hideStatusBar'),
    edgeToEdgeTop: flag('options.edgeToEdgeTop'),
    searchConfig: getField(params, 'options.searchConfig', 'object'),
    settings: readPageSettings(getField(params, 'options.webviewProps', 'object')),
  };
}
