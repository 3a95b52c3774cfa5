/**
 * The signs of ways to pay, each on a small white card. Where the free icon set has a brand's own
 * sign, it is drawn in the brand's colour; the others are written out.
 */
import { circle, group, line, path, rect } from '../backend/world/art/shapes';

export const TILE = { width: 192, height: 120 };

export interface PaymentSign {
  /** The icon's name in the set. */
  readonly icon?: string;
  readonly color?: string;
  /** The icon is lettering, which needs the width of the card. */
  readonly isWide?: boolean;
  /** Written beside the icon, or alone. */
  readonly label?: string;
  readonly drawing?: string;
}

const INK = '#3C3C43';

const cardDrawing =
  rect(52, 32, 88, 56, INK, 'rx="9"') + rect(52, 45, 88, 12, '#fff') + rect(62, 70, 26, 7, '#fff', 'rx="3.5"');

export const PAYMENT_SIGNS: Readonly<Record<string, PaymentSign>> = {
  visa: { icon: 'visa', color: '#1A1F71', isWide: true },
  mastercard: {
    drawing:
      circle(78, 60, 32, '#EB001B') +
      circle(114, 60, 32, '#F79E1B') +
      path('M96 33.5A32 32 0 0 1 96 86.5A32 32 0 0 1 96 33.5Z', '#FF5F00'),
  },
  amex: { icon: 'americanexpress', color: '#016FD0' },
  dinersclub: { icon: 'dinersclub', color: '#004C97' },
  discover: { icon: 'discover', color: '#E55C20', isWide: true },
  jcb: { icon: 'jcb', color: '#0B4EA2', isWide: true },
  unionpay: { label: 'UnionPay', color: '#00616C' },
  googlepay: { icon: 'googlepay', color: '#3C4043', isWide: true },
  applepay: { icon: 'applepay', color: '#000000', isWide: true },
  alipay: { icon: 'alipay', color: '#1677FF' },
  linepay: { icon: 'line', color: '#06A64A', label: 'Pay' },
  grabpay: { icon: 'grab', color: '#00873A', isWide: true },
  shoppay: { icon: 'shopify', color: '#5A31F4', label: 'Pay' },
  tng: { label: "Touch 'n Go", color: '#005ABB' },
  gcash: { label: 'GCash', color: '#0061C9' },
  maya: { label: 'maya', color: '#00794A' },
  paynow: { label: 'PayNow', color: '#7A1E6C' },
  card: { drawing: cardDrawing },
  giftcard: {
    drawing:
      cardDrawing.replace(/<rect[^>]*y="45"[^>]*>/, '') +
      rect(112, 32, 9, 56, '#FFB300') +
      line(
        'M116.500 46C106 46 98 40 101 34C105 28 115 34 116.500 46C118 34 128 28 132 34C135 40 127 46 116.500 46Z',
        '#FFB300',
        5,
      ),
  },
  storecredits: {
    drawing:
      circle(84, 60, 27, '#F09A00') +
      circle(108, 60, 27, '#FFB300', 'stroke="#fff" stroke-width="5"') +
      group('translate(108 60)', line('M0 -12V12M-12 0H12', '#fff', 6)),
  },
  manual: {
    drawing:
      rect(50, 36, 92, 48, '#3F8F6B', 'rx="8"') +
      circle(96, 60, 13, '#fff') +
      circle(65, 60, 4.5, '#fff') +
      circle(127, 60, 4.5, '#fff'),
  },
};
