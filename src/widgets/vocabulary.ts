/** Words that widget definitions are written with. The server sends the values. */

export const WidgetKind = {
  ACCOUNT: 'account',
  ACTION: 'action',
  APPLET: 'applet',
  BAG: 'bag',
  BALANCE: 'balance',
  CHECKIN: 'checkin',
  MESSAGE: 'message',
  NOTIFY: 'notify',
  OFFER: 'offer',
  OPENINGHOURS: 'openinghours',
  PAY: 'pay',
  PAYMENT: 'payment',
  PLACE: 'place',
  PRODUCT: 'product',
  RECEIPT: 'receipt',
  REWARD: 'reward',
  SHARE: 'share',
  SHOP: 'shop',
  SHOPIFY: 'shopify',
  SCANNER: 'scanner',
  TICKET: 'ticket',
  URI: 'uri',
  WEB: 'web',
  WIFI: 'wifi',
} as const;
export type WidgetKind = (typeof WidgetKind)[keyof typeof WidgetKind];

export const WidgetIconStyle = {
  /** One glyph. */
  ICON: 'icon',
  /** A glyph before a faint one. */
  DUO: 'duo',
  IMAGE: 'image',
  /** A picture that fills the circle. */
  SCREEN: 'screen',
  APPICON: 'appicon',
  VALUE: 'value',
  /** A white glyph on a red disc. */
  BADGE: 'badge',
  /** A glyph with the value beside it. */
  BOTH: 'both',
} as const;
export type WidgetIconStyle = (typeof WidgetIconStyle)[keyof typeof WidgetIconStyle];

/** Where widgets stand: on a card, or beyond one among those of a brand or of the whole wallet. */
export const WidgetHostingLevel = { APP: 'app', MERCHANT: 'merchant', CARD: 'card' } as const;
export type WidgetHostingLevel = (typeof WidgetHostingLevel)[keyof typeof WidgetHostingLevel];
