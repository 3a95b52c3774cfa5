/** What hides and shows the bars around a screen's content: any code may ask for it over the event bus. */
import type { EventSource } from '@/core/events/bus';
import type { Events } from '@/core/events/catalogue';

export interface ChromeRequest {
  /** By itself it moves; false has it done at once. */
  readonly animated?: boolean;
  readonly duration?: number;
  readonly source?: EventSource;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_TOOLBAR_SHOW]: ChromeRequest | undefined;
    [Events.UI_TOOLBAR_HIDE]: ChromeRequest | undefined;
    [Events.UI_HEADER_SHOW]: ChromeRequest | undefined;
    [Events.UI_HEADER_HIDE]: ChromeRequest | undefined;
    [Events.UI_CARD_LIST_HIDE_SEARCH]: { readonly source?: EventSource } | undefined;
  }
}
