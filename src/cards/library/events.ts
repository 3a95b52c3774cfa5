/** What is told of the library, for the statistics. */
import type { Events } from '@/core/events/catalogue';

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARDLIBRARY_OPENED]: { trigger: 'discover_tab' };
    [Events.CARDLIBRARY_CATEGORY_VIEWED]: { categoryKey: string; categoryTitle: string };
    [Events.CARDLIBRARY_FEATURED_TAPPED]: { masterId: string };
    [Events.CARDLIBRARY_PREVIEW_OPENED]: { cardMasterId: string; trigger: string };
  }
}
