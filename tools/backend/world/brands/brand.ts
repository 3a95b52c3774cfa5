/** What the world tells of a brand's card programme. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import type { PlainObject } from '@/core/util/objects';
import type { DiscoveredBrand } from '../programmes/discovery';
import type { PaidBrand } from '../programmes/paid';
import type { JoinedBrand } from '../programmes/registration';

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

export interface Brand extends DiscoveredBrand, JoinedBrand, PaidBrand {
  name: string;
  programme: string;
  color: string;
  /** On dark screens, where the brand's own colour would drown. */
  darkColor: string;
  barcode: BarcodeType;
  /** As printed, "#" for a digit. */
  numberFormat?: string;
  widgets: readonly (string | WidgetPlan)[];
  /** The brand whose logo and scene this one shares. */
  art?: string;
  /** Names of the card's pictures, the first one the usual; the brand's own without it. */
  faces?: readonly string[];
  faceSize?: { width: number; height: number };
}
