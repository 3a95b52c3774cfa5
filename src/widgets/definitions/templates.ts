/**
 * What the app knows of each kind of widget by itself, so that a card master may name no more than
 * the kind. Kinds that brands give their own names, and those whose label counts, have none here.
 */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { PlainObject } from '@/core/util/objects';
import { WidgetIconStyle, type WidgetKind } from '../vocabulary';

interface WidgetTemplate {
  readonly kind: WidgetKind;
  readonly label?: TranslationKey;
  readonly icon: PlainObject;
  readonly param?: PlainObject;
}

const glyph = (name: string) => ({ style: WidgetIconStyle.ICON, props: { name } });

const TEMPLATES: { readonly [Kind in WidgetKind]: Omit<WidgetTemplate, 'kind'> } = {
  account: { icon: glyph('user'), label: 'widgets.account' },
  action: { icon: glyph('next') },
  applet: { icon: glyph('list') },
  bag: { icon: glyph('shopping-bag'), label: 'widgets.bag' },
  balance: { icon: glyph('dollar'), label: 'widgets.balance' },
  checkin: { icon: glyph('checkin') },
  message: { icon: glyph('message'), param: { model: 'message' } },
  notify: { icon: glyph('notifications'), label: 'widgets.notifications' },
  offer: { icon: glyph('offer'), param: { model: 'offer' } },
  openinghours: { icon: glyph('clock'), label: 'widgets.openingHours' },
  pay: { icon: glyph('pay'), label: 'widgets.pay' },
  payment: { icon: glyph('payment'), label: 'widgets.payment' },
  place: { icon: glyph('storefront') },
  product: { icon: glyph('tag') },
  receipt: { icon: glyph('note'), param: { model: 'message', kinds: ['receipt'] } },
  reward: { icon: glyph('reward') },
  scanner: { icon: glyph('scan'), label: 'widgets.scanner' },
  share: { icon: glyph('share'), label: 'widgets.share' },
  shop: { icon: glyph('storefront'), label: 'widgets.shop' },
  shopify: { icon: glyph('storefront'), label: 'widgets.shop' },
  ticket: { icon: glyph('ticket'), param: { model: 'offer', kinds: ['ticket'] } },
  uri: { icon: glyph('url') },
  web: { icon: glyph('url') },
  wifi: { icon: glyph('wifi'), label: 'widgets.wifi' },
};

export const isWidgetKind = (kind: unknown): kind is WidgetKind =>
  typeof kind === 'string' && Object.hasOwn(TEMPLATES, kind);

/** By the widget's kind, or by its key when it names no kind. */
export function getWidgetTemplate(kind: unknown, key: string): WidgetTemplate | undefined {
  const known = kind ?? key;
  return isWidgetKind(known) ? { kind: known, ...TEMPLATES[known] } : undefined;
}
