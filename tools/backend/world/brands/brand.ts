/** What the world tells of a brand's card programme. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import type { PlainObject } from '@/core/util/objects';
import type { Discount } from '../voucher';

/** A widget that is more than its kind in its turn. */
export interface WidgetPlan {
  kind: string;
  /** The kind without it. */
  key?: string;
  label?: string;
  /** Below 0 for the toolbar; its turn in the list without it. */
  order?: number;
  visible?: boolean;
  steps?: readonly string[];
  icon?: PlainObject;
  param?: PlainObject;
  requires?: PlainObject;
  applet?: PlainObject;
}

/** What one pays to join, to renew or to get a better card, or for a gift card's denomination. */
export interface Price {
  name: string;
  title: string;
  value: number;
  /** Singapore's without it. */
  currency?: 'SGD' | 'JPY';
  /** Days that a membership lasts. */
  days?: number;
  /** While a sale runs. */
  sale?: number;
  paymentMethods?: readonly string[];
}

export interface Brand {
  name: string;
  programme: string;
  description: string;
  color: string;
  /** On dark screens, where the brand's own colour would drown. */
  darkColor: string;
  /** From broad to narrow. */
  categories: readonly string[];
  keywords: readonly string[];
  /** Countries that know the brand; none means all. */
  countries?: readonly string[];
  popularity: number;
  members: number;
  featured?: boolean;
  /** Has come to the library just now. */
  isNew?: boolean;
  /** The brand issues the card itself, after a registration. */
  managed?: boolean;
  barcode: BarcodeType;
  /** As printed, "#" for a digit. */
  numberFormat?: string;
  widgets: readonly (string | WidgetPlan)[];
  benefits: readonly (readonly [icon: string, text: string])[];
  /** The brand whose logo and scene this one shares. */
  art?: string;
  /** Names of the card's pictures, the first one the usual; the brand's own without it. */
  faces?: readonly string[];
  faceSize?: { width: number; height: number };
  /** The terms that a new member agrees to: a page that fits a screen, or one that must be scrolled. */
  terms?: 'short' | 'long';
  /** Changes to the form's fields. */
  fields?: readonly (string | PlainObject)[];
  welcome?: { name: string; description: string; discount?: Discount };
  /** How many cards a person may hold, 0 for any number; one without it. */
  perUser?: number;
  /** Takes nobody in at present; only the backend knows. */
  full?: boolean;
  /** How many can be bought at once. */
  perOrder?: number;
  /** No page of its own before the form. */
  plain?: boolean;
  prices?: readonly Price[];
  /** What a paid programme is: a card with money on it, or a membership. */
  sells?: 'giftcard' | 'membership';
  /** Programmes by key whose members may change over, and those that rule this one out. */
  upgradeFrom?: readonly string[];
  excludes?: readonly string[];
}
