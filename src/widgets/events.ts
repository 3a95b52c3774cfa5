/** What widgets tell of themselves. Each names the widget and its card, so that screens redraw only what changed. */
import type { EventSource } from '@/core/events/bus';
import type { Events } from '@/core/events/catalogue';

interface OfWidget {
  readonly widgetId: string;
  readonly cardId: string;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** Its badge or its value is another one. */
    [Events.WIDGET_BADGE_UPDATED]: OfWidget;
    /** Its label or its icon is another one. */
    [Events.WIDGET_STATE_CHANGED]: OfWidget & { readonly state?: string; readonly holding?: boolean };
    [Events.WIDGET_VISIBILITY_CHANGED]: OfWidget;
    [Events.WIDGET_PRESSED]: { cardId: string; name: string; kind: string; source: EventSource };
    [Events.WIDGET_VIEW]: { cardId: string; key: string; kind: string; source: EventSource };
  }
}
