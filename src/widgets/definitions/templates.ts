/**
 * What the app knows of each kind of widget by itself, so that a card master may name no more than
 * the kind.
 */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { getValue, type PlainObject } from '@/core/util/objects';
import { WidgetIconStyle, type WidgetKind } from '../vocabulary';

interface WidgetTemplate {
  readonly kind: WidgetKind;
  /** Of a widget that names none itself. */
  readonly key: string;
  /** Null for kinds that brands name, and for those whose label counts what they show. */
  readonly label: TranslationKey | null;
  readonly icon: PlainObject;
  readonly param?: PlainObject;
}

/** All of them are outlined: a filled one beside them would look like more. */
const glyph = (name: string, type?: 'material') => ({ style: WidgetIconStyle.ICON, props: { name, type } });

const TEMPLATES: { readonly [Kind in WidgetKind]: Omit<WidgetTemplate, 'kind' | 'key'> } = {
  account: { icon: glyph('user-outline'), label: 'widgets.account' },
  action: { icon: glyph('next'), label: null },
  applet: { icon: glyph('list'), label: null },
  bag: { icon: glyph('shopping-bag'), label: 'widgets.bag' },
  balance: { icon: glyph('dollar'), label: 'widgets.balance' },
  checkin: { icon: glyph('location-2'), label: null },
  message: { icon: glyph('comment-outline'), label: null, param: { model: 'message' } },
  notify: { icon: glyph('notifications_none', 'material'), label: 'widgets.notifications' },
  offer: { icon: glyph('offer'), label: null, param: { model: 'offer' } },
  openinghours: { icon: glyph('clock-outline'), label: 'widgets.openingHours' },
  pay: { icon: glyph('pay-outline'), label: 'widgets.pay' },
  payment: { icon: glyph('credit-card'), label: 'widgets.payment' },
  place: { icon: glyph('storefront'), label: null },
  product: { icon: glyph('tag'), label: null },
  receipt: { icon: glyph('note'), label: null, param: { model: 'message', kinds: ['receipt'] } },
  reward: { icon: glyph('reward'), label: null },
  scanner: { icon: glyph('scan'), label: 'widgets.scanner' },
  share: { icon: glyph('share'), label: 'widgets.share' },
  shop: { icon: glyph('storefront'), label: 'widgets.shop' },
  shopify: { icon: glyph('storefront'), label: 'widgets.shop' },
  ticket: { icon: glyph('ticket'), label: null, param: { model: 'offer', kinds: ['ticket'] } },
  uri: { icon: glyph('url'), label: null },
  web: { icon: glyph('url'), label: null },
  wifi: { icon: glyph('wifi'), label: 'widgets.wifi' },
};

export const hasWidgetTemplate = (kind: unknown): kind is WidgetKind =>
  typeof kind === 'string' && Object.hasOwn(TEMPLATES, kind);

/** By the widget's kind, or by its key when it names no kind. */
export function getWidgetTemplate(kind: unknown, key: string): WidgetTemplate | undefined {
  const known = kind ?? key;
  return hasWidgetTemplate(known) ? { kind: known, key: known, ...TEMPLATES[known] } : undefined;
}

/** Each is a kind of widget that this version knows. */
export const getAvailableTemplateKeys = (): readonly WidgetKind[] => Object.keys(TEMPLATES).filter(hasWidgetTemplate);

interface TemplateCheck {
  readonly valid: boolean;
  readonly errors: readonly string[];
}

/** What a template lacks, be it one of the app's or one that somebody is about to write. */
export function validateWidgetTemplate(template: object): TemplateCheck {
  const isMissing = (path: string) => getValue(template, path) === undefined;
  const errors = ['kind', 'key', 'label']
    .filter(isMissing)
    .map((field) => `Template missing required field: ${field}`)
    .concat(!isMissing('icon') && isMissing('icon.style') ? 'Template icon missing required field: style' : []);
  return { valid: errors.length === 0, errors };
}

export function validateAllTemplates(): TemplateCheck {
  const errors = getAvailableTemplateKeys().flatMap((kind) =>
    validateWidgetTemplate(getWidgetTemplate(kind, kind) ?? {}).errors.map((error) => `${kind}: ${error}`),
  );
  return { valid: errors.length === 0, errors };
}
