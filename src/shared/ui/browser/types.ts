import type { Events } from '@/core/events/catalogue';
import type { Address } from '@/platform/address';

export interface BrowserToolbarSettings {
  /** An agreement has buttons to agree and to cancel, whose answer is announced under its id. */
  readonly preset?: 'browser' | 'agreement';
  readonly agreementId?: string;
  readonly agreeText?: string;
  readonly cancelText?: string;
  readonly showShare?: boolean;
  readonly showOpenInBrowser?: boolean;
  /** Nobody agrees before they have seen the end. */
  readonly mustRead?: boolean;
}

export interface BrowserPage {
  readonly url: Address;
  readonly title?: string;
  /**
   * Who has named the page, where it wasn't the app or the product: a brand's page, or anybody, by a code or a link.
   * People see then whose it is, and nothing that comes with the page hides that.
   */
  readonly namedBy?: 'brand' | 'anybody';
  readonly widgetId?: string;
  readonly sourceWidgetId?: string;
  readonly cardId?: string;
  readonly widgetKey?: string;
  /** Loads the page once more when its sign-on ends after it has opened. */
  readonly recoverFromFreshSSO?: boolean;
  readonly options?: {
    readonly hideStatusBar?: boolean;
    readonly hideTabBar?: boolean;
    readonly hideTopInset?: boolean;
    readonly hideBottomInset?: boolean;
    /** As it came: the screen is opened by links and by brands' pages, too. */
    readonly webviewProps?: unknown;
  };
  readonly style?: Readonly<Partial<Record<'light' | 'dark', { readonly background?: string }>>>;
  readonly toolbar?: BrowserToolbarSettings;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.AGREEMENT_RESULT]: { agreementId: string; result: 'agree' | 'cancel' };
  }
}
