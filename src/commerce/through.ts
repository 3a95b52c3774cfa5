/** Where an order came from, and who gets the credit. */
import type { PlainObject } from '@/core/util/objects';
import { THROUGH_ORVIK } from './vocabulary';

export type Credited = PlainObject & {
  readonly type?: string;
  readonly id?: string;
  readonly userId?: string;
  readonly userName?: string;
};

export type Through = {
  readonly type?: string;
  /** Where the order began: a widget's key, "bag", "shop", "checkout". */
  readonly format?: string;
  readonly attributedTo?: Credited;
  /** What the credited party used. */
  readonly instrument?: { readonly type?: string; readonly id?: string };
  readonly location?: PlainObject;
  /** When the person began, as ISO text. */
  readonly touchedAt?: string;
  readonly context?: PlainObject;
};

interface Sources {
  /** What the caller was handed. */
  readonly explicitThrough?: Through;
  readonly widgetKey?: string;
  readonly widgetAttributedTo?: Credited;
  /** Of the program's commerce settings. */
  readonly commerceAttributedTo?: Credited;
  /** What the caller says by itself. */
  readonly base?: Through;
}

export function resolveThrough(sources: Sources): Through | undefined {
  const { explicitThrough, widgetKey, widgetAttributedTo, commerceAttributedTo, base } = sources;
  const credited = explicitThrough?.attributedTo ?? widgetAttributedTo ?? commerceAttributedTo ?? base?.attributedTo;
  const attribution = credited && { attributedTo: { ...credited, type: credited.type ?? widgetKey } };
  const known = base ?? explicitThrough;
  if (known) return { ...known, ...attribution };
  return attribution && { type: THROUGH_ORVIK, format: widgetKey || 'shop', ...attribution };
}
