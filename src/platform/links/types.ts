import type { Address } from '../address';

/** Links to other apps and to pages of the system. */
export interface Links {
  canOpen(url: Address): Promise<boolean>;
  open(url: Address): Promise<void>;
  /**
   * Opens a page in a browser that lies over the app, and resolves once it is closed, or open
   * where the system doesn't tell; fails where no browser can do it.
   */
  openTab(url: Address): Promise<void>;
  openAppSettings(): Promise<void>;
  /** No page can open a browser's settings, or those of the system below it. */
  readonly hasSystemSettings: boolean;
  /** An Android settings page by its intent name; fails where there is none. */
  sendIntent(action: string): Promise<void>;
  /** The link that started the app, if one did. */
  initialUrl(): Promise<string | null>;
  /** It was followed, and must not start anything again. */
  forgetInitialUrl(): void;
  /** Returns the unsubscribe function. */
  watch(listener: (url: string) => void): () => void;
}

/** Hands in who says where a browser keeps what a page may do: no page can open its settings. */
export type ExplainSettingsBy = (explain: () => void) => void;
